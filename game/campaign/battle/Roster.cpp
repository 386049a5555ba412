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
    std::erase_if(creatures_, [](const Ref<AIBase>& creature) { return !creature; });
    creatures_.push_back(ai.get());
    BattleAICtrl::AddAI(nodeID, UID, std::move(ai));
    ApplyFreeze(*creatures_.back());
}

static std::shared_ptr<AIBase> CreateAtPoint(const GameData::AIItem& creatureEntry) {
    AIInfo aiInfo;
    if (!aiInfo.ChangeData(creatureEntry)) return nullptr; // `ChangeData` has logged the reason
    std::shared_ptr<AIBase> ai = aiInfo.CreatAI(BattleController::Instance().aiTransform());
    if (!ai || !ai->LoadView()) return nullptr;
    const Ref<BattleScenePoint> scenePoints =
        creatureEntry.scenePointIndex > 0 ? ScenePlaces::battleScenePoint() : nullptr;
    if (const Ref<Transform> point =
            scenePoints ? scenePoints->Point(creatureEntry.scenePointIndex) : nullptr) {
        ai->view()->object->SetParent(point->object);
        Util::SetPosZero(ai->view()->object);
        return ai;
    }
    ai->view()->transform->SetPosition(Util::ToVector(creatureEntry.createPoint, '_'));
    ai->view()->transform->SetEulerAngles(Util::ToVector(creatureEntry.createDir, '_'));
    return ai;
}

std::shared_ptr<AIBase> Roster::CreateAIFuc(const GameData::AIItem& creatureEntry) {
    auto ai = creatureEntry.PathName.empty() ? CreateAtPoint(creatureEntry)
                                             : SendOnRoute(creatureEntry, creatureEntry.PathName.front());
    if (ai) AddAI(nodeID_, creatureEntry.UID, ai);
    const LevelInfo* level = MissionBattle::Instance().Level();
    if (!ai && level)
        Log::Error(FormatText("Hunt/leveldata/{0}.json: node {1}: can't create UID {2}", level->ID, nodeID_,
                              creatureEntry.UID));
    return ai;
}

Routine Roster::CreateRepeatedly(GameData::AIItem creatureEntry) {
    BattleStatistics& statistics = *BattleStatistics::Now();
    statistics.Data.CurNodeDelayCreateNPC += creatureEntry.delayCreateCount;
    const std::string& delayText =
        creatureEntry.delayBron.text.empty() ? creatureEntry.delayCreate : creatureEntry.delayBron.text;
    const int startNodeID = nodeID_;
    for (int i = 0; i < creatureEntry.delayCreateCount; ++i) {
        co_await Seconds(delayText.empty() ? 0 : Util::ToFloat(delayText));
        if (nodeID_ != startNodeID) co_return; // the node is over
        --statistics.Data.CurNodeDelayCreateNPC;
        CreateAIFuc(creatureEntry);
    }
}

std::shared_ptr<AIBase> Roster::SummonAI(int UID) {
    auto summonEntry = summonDic.find(UID);
    if (summonEntry != summonDic.end()) return CreateAIFuc(summonEntry->second);
    Log::Error(FormatText("要召唤的AI不存在:{0}", UID));
    return nullptr;
}

void Roster::DispearNPC(AIBase& ai) {
    constexpr size_t kCrowdSize = 10;
    constexpr float kBodySeconds = 3;
    if (creatures_.size() <= kCrowdSize) return;
    After(kBodySeconds, engine::Clock::Scaled, [corpse = Ref<AIBase>(&ai)] {
        if (corpse) corpse->Destroy();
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

Roster::People Roster::GetNowNodeAIList(const Condition& condition) const {
    People matches;
    for (const Ref<AIBase>& ai : CurrentNodeAIs)
        if (ai && (!condition || condition(*ai))) matches.push_back(ai);
    return matches;
}

Roster::People Roster::GetAiList(const Condition& condition,
                                 const std::function<void(AIBase&)>& onFound) const {
    if (!condition) return GetNowNodeAIList(nullptr);
    std::set<int> seenUIDs;
    People matches;
    for (const Ref<AIBase>& ai : GetNowNodeAIList(condition)) {
        if (!seenUIDs.insert(ai->AiInfo.UID).second) continue;
        if (onFound) onFound(*ai);
        matches.push_back(ai);
    }
    return matches;
}

Ref<AIBase> Roster::GetAiByUID(const Condition& condition) const {
    const People matches = GetNowNodeAIList(condition);
    return matches.empty() ? nullptr : matches.front();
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

void Roster::ShowIcon(bool isShown) {
    if (!isShown) return;
    for (const Ref<AIBase>& ai : CurrentNodeAIs)
        if (ai && ai->AiInfo.isKey && !ai->isDead())
            if (Ref<AITransform> view = ai->view()) view->SplashWhite(0.28f, 1.5f, 0);
}

// ---- Freezing ----

void Roster::ApplyFreeze(AIBase& ai) const {
    if (const auto timeline = ai.aiView ? ai.aiView->Timeline : nullptr)
        isFrozen_ || isLastShotFlying_ ? timeline->Pause() : timeline->Resume();
    if (auto* person = dynamic_cast<HumanBase*>(&ai)) {
        isFrozen_ ? person->Freeze() : person->UnFreeze();
        isLastShotFlying_ ? person->FreezeOnLastArrow() : person->UnFreezeOnAfterLastArrow();
    }
}

void Roster::SetFreezeFlag(bool& flag, bool isSet) {
    flag = isSet;
    for (const Ref<AIBase>& ai : People(creatures_))
        if (ai) ApplyFreeze(*ai);
}

void Roster::FreezeAllAIPuppet() {
    for (const Ref<AIBase>& ai : People(creatures_))
        if (const Ref<HumanView> view = ai ? ai->view().As<HumanView>() : nullptr) view->FreeAiPuppet();
}

void Roster::FreezeAllAIOnLastArrow() {
    SetFreezeFlag(isLastShotFlying_, true);
    InitGlobalNpc::Instance().FreeOnLastArrow();
}
void Roster::UnFreezeAllAIOnLastArrow() {
    SetFreezeFlag(isLastShotFlying_, false);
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

std::vector<KillWayInfo> Roster::GetKillWay(Ref<AIBase> ai, Ref<IHitObject> hitPart,
                                            Ref<IAttackObject> attack) const {
    std::vector<KillWayInfo> matchingWays;
    if (!ai) return matchingWays;
    for (const auto& [way, rule] : killWays) {
        rule->AI = ai;
        rule->hitObject = hitPart;
        rule->attackObject = attack;
        if (rule->IsTrue() && rule->data)
            matchingWays.push_back(
                {std::string(rule->data->name), rule->data->bonus, rule->data->order, way});
    }
    return matchingWays;
}

// ---- Events of the battle ----

void Roster::OnRestart(const LevelInfo& level) {
    HumanBase::LevelFile = FormatText("Hunt/leveldata/{0}.json", level.ID);
    BattleAICtrl::OnRestart(level);
    creatures_.clear();
    summonDic.clear();
    nodeID_ = 0;
    killWays = InitKillWay();
    FirstAttackAI = nullptr;
    StartBattleCallBack = nullptr;
    BattleStartFlag = isFrozen_ = isLastShotFlying_ = false;
}

void Roster::OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) {
    isNexting = true;
    BattleAICtrl::OnNextEvent(previousNode, node);
    for (const Ref<AIBase>& creature : People(creatures_))
        if (const Ref<HumanBase> person = creature.As<HumanBase>()) person->Info.Reset();
    nodeID_ = node.nodeID;
    EventCenter::GetEvent(ConstKey::Event_Start_BT)->Register(this, &Roster::StartFight);
}

void Roster::OnExit(OutGameStation exitReason) {
    EventCenter::GetEvent(ConstKey::Event_Start_BT)->Unregister(this, &Roster::StartFight);
    BattleAICtrl::OnExit(exitReason);
    creatures_.clear();
    summonDic.clear();
    ClearAIViewPool();
}

Roster::~Roster() = default;

} // namespace game
