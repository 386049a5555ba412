#include "game/campaign/battle/Roster.h"

#include <algorithm>
#include <set>

#include "engine/base/Log.h"
#include "engine/frame/Timers.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/battle/InitGlobalNpc.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/levels/BattleData.h"
#include "game/campaign/levels/ScenePlaces.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/SendOnRoute.h"

namespace game {

// ---- Adding and removing ----

void Roster::AddAI(int nodeID, int UID, std::shared_ptr<AIBase> ai) {
    std::erase_if(all_, [](const Ref<AIBase>& gone) { return !gone; });
    all_.push_back(ai.get());
    BattleAICtrl::AddAI(nodeID, UID, std::move(ai));
    ApplyFreeze(*all_.back());
}

static std::shared_ptr<AIBase> Place(const GameData::AIItem& item) {
    AIInfo info;
    if (!info.ChangeData(item)) return nullptr; // `ChangeData` has logged the reason
    std::shared_ptr<AIBase> ai = info.CreatAI(BattleController::Instance().aiTransform());
    if (!ai || !ai->LoadView()) return nullptr;
    const Ref<BattleScenePoint> points = item.scenePointIndex > 0 ? ScenePlaces::battleScenePoint() : nullptr;
    if (const Ref<Transform> point = points ? points->Point(item.scenePointIndex) : nullptr) {
        ai->view()->object->SetParent(point->object);
        Util::SetPosZero(ai->view()->object);
        return ai;
    }
    ai->view()->transform->SetPosition(Util::ToVector(item.createPoint, '_'));
    ai->view()->transform->SetEulerAngles(Util::ToVector(item.createDir, '_'));
    return ai;
}

std::shared_ptr<AIBase> Roster::CreateAIFuc(const GameData::AIItem& item) {
    auto ai = item.PathName.empty() ? Place(item) : SendOnRoute(item, item.PathName.front());
    if (ai) AddAI(nodeID_, item.UID, ai);
    const LevelInfo* level = MissionBattle::Instance().Level();
    if (!ai && level)
        Log::Error(FormatText("Hunt/leveldata/{0}.json: node {1}: can't create UID {2}", level->ID, nodeID_,
                              item.UID));
    return ai;
}

Routine Roster::CreateRepeatedly(GameData::AIItem item) {
    BattleStatistics& battle = *BattleStatistics::Now();
    battle.Data.CurNodeDelayCreateNPC += item.delayCreateCount;
    const std::string& delay = item.delayBron.text.empty() ? item.delayCreate : item.delayBron.text;
    const int node = nodeID_;
    for (int i = 0; i < item.delayCreateCount; ++i) {
        co_await Seconds(delay.empty() ? 0 : Util::ToFloat(delay));
        if (nodeID_ != node) co_return; // the node is over
        --battle.Data.CurNodeDelayCreateNPC;
        CreateAIFuc(item);
    }
}

std::shared_ptr<AIBase> Roster::SummonAI(int UID) {
    auto item = summonDic.find(UID);
    if (item != summonDic.end()) return CreateAIFuc(item->second);
    Log::Error(FormatText("要召唤的AI不存在:{0}", UID));
    return nullptr;
}

void Roster::DispearNPC(AIBase& ai) {
    constexpr size_t kCrowd = 10;
    constexpr float kLies = 3; // seconds
    if (all_.size() <= kCrowd) return;
    After(kLies, engine::Clock::Scaled, [gone = Ref<AIBase>(&ai)] {
        if (gone) gone->Destroy();
    });
}

void Roster::ClearAIViewPool() {
    for (auto& [model, pool] : poolDic) pool.ClearObject(true);
    poolDic.clear();
}

void Roster::RemoveAI(AIBase& ai) {
    BattleAICtrl::RemoveAI(ai);
    InitGlobalNpc::Instance().RemoveAI(ai);
}

// ---- Finding ----

Roster::People Roster::GetNowNodeAIList(const Fits& fits) const {
    People found;
    for (const Ref<AIBase>& ai : CurrentNodeAIs)
        if (ai && (!fits || fits(*ai))) found.push_back(ai);
    return found;
}

Roster::People Roster::GetAiList(const Fits& fits, const std::function<void(AIBase&)>& each) const {
    if (!fits) return GetNowNodeAIList(nullptr);
    std::set<int> entries;
    People found;
    for (const Ref<AIBase>& ai : GetNowNodeAIList(fits)) {
        if (!entries.insert(ai->AiInfo.UID).second) continue;
        if (each) each(*ai);
        found.push_back(ai);
    }
    return found;
}

Ref<AIBase> Roster::GetAiByUID(const Fits& fits) const {
    const People found = GetNowNodeAIList(fits);
    return found.empty() ? nullptr : found.front();
}
Ref<AIBase> Roster::GetAiByUID(int UID) const {
    return GetAiByUID([UID](AIBase& ai) { return ai.AiInfo.UID == UID; });
}
Ref<AIBase> Roster::GetNewGuideAi() const {
    return GetAiByUID([](AIBase& ai) { return !ai.isDead(); });
}
Ref<AIBase> Roster::GetNeedToTakePhotosAI() const {
    return GetAiByUID([](AIBase& ai) { return ai.AiInfo.isKey; });
}

void Roster::ShowIcon(bool show) {
    if (!show) return;
    for (const Ref<AIBase>& ai : CurrentNodeAIs)
        if (ai && ai->AiInfo.isKey && !ai->isDead())
            if (Ref<AITransform> view = ai->view()) view->SplashWhite(0.28f, 1.5f, 0);
}

// ---- Freezing ----

void Roster::ApplyFreeze(AIBase& ai) const {
    if (const auto route = ai.aiView ? ai.aiView->Timeline : nullptr)
        isFrozen_ || isShotFlying_ ? route->Pause() : route->Resume();
    if (auto* person = dynamic_cast<HumanBase*>(&ai)) {
        isFrozen_ ? person->Freeze() : person->UnFreeze();
        isShotFlying_ ? person->FreezeOnLastArrow() : person->UnFreezeOnAfterLastArrow();
    }
}

void Roster::SetFreeze(bool& reason, bool freeze) {
    reason = freeze;
    for (const Ref<AIBase>& ai : People(all_))
        if (ai) ApplyFreeze(*ai);
}

void Roster::FreezeAllAIPuppet() {
    for (const Ref<AIBase>& ai : People(all_))
        if (const Ref<HumanView> view = ai ? ai->view().As<HumanView>() : nullptr) view->FreeAiPuppet();
}

void Roster::FreezeAllAIOnLastArrow() {
    SetFreeze(isShotFlying_, true);
    InitGlobalNpc::Instance().FreeOnLastArrow();
}
void Roster::UnFreezeAllAIOnLastArrow() {
    SetFreeze(isShotFlying_, false);
    InitGlobalNpc::Instance().UnFreeze();
}

// ---- Ways to kill ----

Roster::Rules Roster::InitKillWay() {
    Rules rules;
    for (const auto& [name, value] : DescribeEnum(KillWay{}).Members())
        if (KillWays::Knows(name)) {
            rules[static_cast<KillWay>(value)] = KillWays::Make(name);
            rules[static_cast<KillWay>(value)]->InitData(static_cast<KillWay>(value));
        }
    return rules;
}

std::vector<KillWayInfo> Roster::GetKillWay(Ref<AIBase> ai, Ref<IHitObject> part,
                                            Ref<IAttackObject> attack) const {
    std::vector<KillWayInfo> ways;
    if (!ai) return ways;
    for (const auto& [way, rule] : killWays) {
        rule->AI = ai;
        rule->hitObject = part;
        rule->attackObject = attack;
        if (rule->IsTrue() && rule->data)
            ways.push_back({std::string(rule->data->name), rule->data->bonus, rule->data->order, way});
    }
    return ways;
}

// ---- Events of the battle ----

void Roster::OnRestart(const LevelInfo& level) {
    HumanBase::LevelFile = FormatText("Hunt/leveldata/{0}.json", level.ID);
    BattleAICtrl::OnRestart(level);
    all_.clear();
    summonDic.clear();
    nodeID_ = 0;
    killWays = InitKillWay();
    FirstAttackAI = nullptr;
    StartBattleCallBack = nullptr;
    BattleStartFlag = isFrozen_ = isShotFlying_ = false;
}

void Roster::OnNextEvent(const NodeInfo* last, const NodeInfo& node) {
    isNexting = true;
    BattleAICtrl::OnNextEvent(last, node);
    for (const Ref<AIBase>& stays : People(all_))
        if (const Ref<HumanBase> person = stays.As<HumanBase>()) person->Info.Reset();
    nodeID_ = node.nodeID;
    EventCenter::GetEvent(ConstKey::Event_Start_BT)->Register(this, &Roster::StartFight);
}

void Roster::OnExit(OutGameStation station) {
    EventCenter::GetEvent(ConstKey::Event_Start_BT)->Unregister(this, &Roster::StartFight);
    BattleAICtrl::OnExit(station);
    all_.clear();
    summonDic.clear();
    ClearAIViewPool();
}

Roster::~Roster() = default;

} // namespace game
