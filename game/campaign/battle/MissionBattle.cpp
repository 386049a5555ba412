#include "game/campaign/battle/MissionBattle.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/aim/DragAim.h"
#include "game/campaign/aim/DragCtrl.h"
#include "game/campaign/battle/BattleFireCtrl.h"
#include "game/campaign/battle/BattleNoviceCtrl.h"
#include "game/campaign/battle/BattlePropsCtrl.h"
#include "game/campaign/battle/BattleTaskCtrl.h"
#include "game/campaign/battle/BattleValueCtrl.h"
#include "game/campaign/battle/InitGlobalNpc.h"
#include "game/campaign/battle/LastShot.h"
#include "game/campaign/battle/MissionHud.h"
#include "game/campaign/battle/NodeClock.h"
#include "game/campaign/battle/NodeSteps.h"
#include "game/campaign/battle/Roster.h"
#include "game/campaign/levels/BattleData.h"
#include "game/campaign/levels/DeathEvents.h"
#include "game/campaign/levels/ScenePlaces.h"
#include "game/campaign/scenery/Props.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/ui/windows/UIController.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AIBase.h"
#include "game/world/levels/Mission.h"

namespace game {

MissionBattle::MissionBattle() = default;
MissionBattle::~MissionBattle() = default;

const NodeInfo* MissionBattle::Node() const {
    return isLoaded_ ? &level_->nodeInfos[node_] : nullptr;
}

BattleTaskInfo* MissionBattle::CurBattleTaskInfo() const {
    return tasksRun_ ? GetCtrl<BattleTaskCtrl>()->CurBattleTaskInfo : nullptr;
}

bool MissionBattle::JudegeLastArrow(const std::vector<BulletInfo>& shots) {
    const BattleTaskInfo* node = CurBattleTaskInfo();
    const bool isLast = node && std::ranges::any_of(node->taskSuccessList, [&](const auto& task) {
                            return task->JudgeLastArrow(shots);
                        });
    if (isLast) lastShots_ = shots;
    return isLast;
}

void MissionBattle::OnLastBullt() {
    if (!lastShots_.empty()) lastShot_ = Run(ShowLast());
}

Routine MissionBattle::ShowLast() {
    GetCtrl<MissionHud>()->AllowAiming(false);
    CloseHud();
    co_await ShowLastShot(GetKOTimelineName(static_cast<int>(level_->ID)), std::exchange(lastShots_, {}));
    GetCtrl<Roster>()->UnFreezeAllAIOnLastArrow();
}

// ---- The way in ----

void MissionBattle::EnterBattle(Mission& mission, int weaponID, int node) {
    if (!CanEnterBattle(mission)) return;
    std::shared_ptr<const LevelInfo> level = mission.levelData();
    if (node < 0 || node >= static_cast<int>(level->nodeInfos.size()))
        return Log::Error(FormatText("mission {0} has no node {1}", mission.missionID, node));
    mission_ = &mission;
    level_ = std::move(level);
    node_ = static_cast<size_t>(node);
    weaponID_ = weaponID;
    EnterGround(level_->sceneName, [this] { Begin(); });
}

void MissionBattle::Begin() {
    isLoaded_ = true;
    Append(std::make_unique<Roster>());
    Append(std::make_unique<DragAim>());
    Append(std::make_unique<DragCtrl>());
    Append(std::make_unique<NodeClock>());
    Append(std::make_unique<BattleEffectCtrl>());
    Append(std::make_unique<BattleStatistics>()); // before the controllers that use it
    Append(std::make_unique<BattleTaskCtrl>());
    Append(std::make_unique<BattlePropsCtrl>());
    Append(std::make_unique<Props>());
    Append(std::make_unique<BattleValueCtrl>());
    Append(std::make_unique<BattleFireCtrl>());
    Append(std::make_unique<BattleNoviceCtrl>());
    Append(std::make_unique<DeathEvents>(*level_));
    Append(std::make_unique<MissionHud>(*this));
    BattlePrepare(*level_);
    EventCenter::GetEvent(ConstKey::Event_LastBullt)->Register(this, &MissionBattle::OnLastBullt);
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Register(this, &MissionBattle::OnAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Register(this, &MissionBattle::OnRemoveBuff);
    TellAll(&IBattleCtrl::StartBattle, *level_);
    TellAll(&IBattleCtrl::OnRestart, *level_);
    GetCtrl<NodeClock>()->timeClock->OnComplete.Add(GetCtrl<BattleTaskCtrl>(), &BattleTaskCtrl::FailNode);
    BattleController::Instance().GameStation = GameStation::Battle;
    EventCenter::Dispatch(ConstKey::Event_BattleStart, static_cast<int>(level_->ID));
    play_ = Run(Play());
}

RoutineHandle MissionBattle::Run(Routine routine) {
    std::erase_if(routines_, [](const RoutineHandle& each) { return !each.Running(); });
    routines_.push_back(StartOnRoot(std::move(routine)));
    return routines_.back();
}

// ---- From node to node ----

Routine MissionBattle::Play() {
    auto& hud = *GetCtrl<MissionHud>();
    auto& tasks = *GetCtrl<BattleTaskCtrl>();
    const NodeInfo* last = nullptr;
    while (true) {
        const NodeInfo& node = *Node();
        bonusBefore_ = GetCtrl<BattleValueCtrl>()->sumBonus.value;
        TellAll(&IBattleCtrl::OnNextEvent, last, node);
        EventCenter::Dispatch(ConstKey::Event_ChangeCurrentEvent, {level_, &node});
        co_await RunEnumActionQueue(*this, node, node.playerInfo.nodeQueue);
        tasksRun_ = true;
        tasks.Begain();
        hud.AllowAiming(true);
        for (; !tasks.CurBattleTaskInfo->IsEnd; co_await NextFrame()) {
            if (isLeaving_) co_return;
            tasks.Update();
        }
        if (lastShot_) co_await lastShot_;
        hud.AllowAiming(false);
        if (const double delay = node.playerInfo.EndDelay; delay > 0)
            co_await Seconds(static_cast<float>(delay));
        if (tasks.CurBattleTaskInfo->IsFail || node_ + 1 == level_->nodeInfos.size()) break;
        tasksRun_ = false;
        last = &node;
        ++node_;
    }
    co_await End(tasks.CurBattleTaskInfo->IsSuccess);
}

Routine MissionBattle::End(bool isWon) {
    TellAll(&IBattleCtrl::OnTaskResult, isWon);
    if (isWon) Reward();
    EventCenter::Dispatch(ConstKey::Event_BattleResult, isWon, static_cast<int>(level_->ID));
    if (isLeaving_) co_return; // the player has left, but still gets the reward
    if (isWon) co_await ShowResult(mission_ && mission_->modeType == ModeType::Main);
    GetCtrl<Roster>()->FreezeAllAIPuppet();
    ExitBattle(isWon ? OutGameStation::Win : OutGameStation::Fail);
}

Routine MissionBattle::ShowResult(bool isMain) {
    UIController& windows = UIController::Instance();
    windows.PopupWin(WinName::MainResultAdsPop, OpenFlag::Popup, {isMain});
    co_await RealSeconds(1); // gives the window time to become visible
    co_await Until([&windows] { return !windows.Get(WinName::MainResultAdsPop)->isVisiable(); });
}

void MissionBattle::Reward() {
    if (!mission_) return;
    const MissionData& row = *mission_->missionData;
    auto& values = *GetCtrl<BattleValueCtrl>();
    values.battleSuccessedTasks = GetCtrl<BattleTaskCtrl>()->SuccessedTasks;
    auto result = std::make_unique<GameResult>();
    result->FirstCompleteMission = mission_->station != MissionStation::Complete;
    if (result->FirstCompleteMission) {
        result->MissionReward = row.gold;
        result->exp = row.exp;
    }
    std::vector<GameTaskResult> done;
    for (const auto& task : values.battleSuccessedTasks)
        done.push_back({task->item.taskName, task->item.param1});
    result->HeadShotReward = static_cast<int64_t>(values.sumBonus.value);
    result->getHeadShotGold = result->HeadShotReward > 0;
    InTransaction([&] {
        mission_->Complete(done);
        result->EarnTotalReward();
    });
    values.Result = std::move(result);
}

void MissionBattle::Restart() {
    if (!isLoaded_ || isLeaving_) return;
    Stop();
    GetCtrl<MissionHud>()->AllowAiming(false);
    TellAll(&IBattleCtrl::Reset);
    GetCtrl<BattleValueCtrl>()->sumBonus.value = bonusBefore_; // or the same kills would pay twice
    ScenePlaces::ClearSceneDesroyObj();
    TellAll(&IBattleCtrl::OnRestart, *level_);
    TellAll(&IBattleCtrl::OnRestartCurrentEvent, *Node());
    play_ = Run(Play());
}

// ---- The end ----

void MissionBattle::ExitBattle(OutGameStation station) {
    if (!isLoaded_ || std::exchange(isLeaving_, true)) return;
    if (Ref<BattleMoveItems> items = ScenePlaces::battleMoveItems()) items->EnableItems();
    StartOnRoot(ReturnToMainScreen(level_, station, station == OutGameStation::Break));
}

void MissionBattle::Stop() {
    play_.Stop(); // first; otherwise, stopping a step would make `play_` start the next one
    for (RoutineHandle& routine : std::exchange(routines_, {})) routine.Stop();
    tasksRun_ = false;
    InitGlobalNpc::Instance().Dispose();
}

void MissionBattle::Clear() {
    if (!std::exchange(isLoaded_, false)) return;
    Stop();
    EventCenter::GetEvent(ConstKey::Event_LastBullt)->Unregister(this, &MissionBattle::OnLastBullt);
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Unregister(this, &MissionBattle::OnAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Unregister(this, &MissionBattle::OnRemoveBuff);
    BattleControllerBase::Clear();
    level_ = nullptr;
    isLeaving_ = false;
}

} // namespace game
