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
    return isGroundLoaded_ ? &level_->nodeInfos[nodeIndex_] : nullptr;
}

BattleTaskInfo* MissionBattle::CurBattleTaskInfo() const {
    return areTasksRunning_ ? GetCtrl<BattleTaskCtrl>()->CurBattleTaskInfo : nullptr;
}

bool MissionBattle::JudegeLastArrow(const std::vector<BulletInfo>& shots) {
    const BattleTaskInfo* nodeTasks = CurBattleTaskInfo();
    const bool isLastShot =
        nodeTasks && std::ranges::any_of(nodeTasks->taskSuccessList,
                                         [&](const auto& task) { return task->JudgeLastArrow(shots); });
    if (isLastShot) lastShots_ = shots;
    return isLastShot;
}

void MissionBattle::OnLastBullt() {
    if (!lastShots_.empty()) lastShotRoutine_ = Run(ShowLastShotScene());
}

Routine MissionBattle::ShowLastShotScene() {
    GetCtrl<MissionHud>()->AllowAiming(false);
    CloseHud();
    co_await ShowLastShot(GetKOTimelineName(static_cast<int>(level_->ID)), std::exchange(lastShots_, {}));
    GetCtrl<Roster>()->UnFreezeAllAIOnLastArrow();
}

// ---- The way in ----

void MissionBattle::EnterBattle(Mission& mission, int weaponID, int nodeIndex) {
    if (!CanEnterBattle(mission)) return;
    std::shared_ptr<const LevelInfo> level = mission.levelData();
    if (nodeIndex < 0 || nodeIndex >= static_cast<int>(level->nodeInfos.size()))
        return Log::Error(FormatText("mission {0} has no node {1}", mission.missionID, nodeIndex));
    mission_ = &mission;
    level_ = std::move(level);
    nodeIndex_ = static_cast<size_t>(nodeIndex);
    weaponID_ = weaponID;
    EnterGround(level_->sceneName, [this] { BeginBattle(); });
}

void MissionBattle::BeginBattle() {
    isGroundLoaded_ = true;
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
    playRoutine_ = Run(PlayNodes());
}

RoutineHandle MissionBattle::Run(Routine routine) {
    std::erase_if(routines_, [](const RoutineHandle& each) { return !each.Running(); });
    routines_.push_back(StartOnRoot(std::move(routine)));
    return routines_.back();
}

// ---- From node to node ----

Routine MissionBattle::PlayNodes() {
    auto& hud = *GetCtrl<MissionHud>();
    auto& taskCtrl = *GetCtrl<BattleTaskCtrl>();
    const NodeInfo* previousNode = nullptr;
    while (true) {
        const NodeInfo& node = *Node();
        bonusBeforeNode_ = GetCtrl<BattleValueCtrl>()->sumBonus.value;
        TellAll(&IBattleCtrl::OnNextEvent, previousNode, node);
        EventCenter::Dispatch(ConstKey::Event_ChangeCurrentEvent, {level_, &node});
        co_await RunEnumActionQueue(*this, node, node.playerInfo.nodeQueue);
        areTasksRunning_ = true;
        taskCtrl.Begain();
        hud.AllowAiming(true);
        for (; !taskCtrl.CurBattleTaskInfo->IsEnd; co_await NextFrame()) {
            if (isLeaving_) co_return;
            taskCtrl.Update();
        }
        if (lastShotRoutine_) co_await lastShotRoutine_;
        hud.AllowAiming(false);
        if (const double delay = node.playerInfo.EndDelay; delay > 0)
            co_await Seconds(static_cast<float>(delay));
        if (taskCtrl.CurBattleTaskInfo->IsFail || nodeIndex_ + 1 == level_->nodeInfos.size()) break;
        areTasksRunning_ = false;
        previousNode = &node;
        ++nodeIndex_;
    }
    co_await EndBattle(taskCtrl.CurBattleTaskInfo->IsSuccess);
}

Routine MissionBattle::EndBattle(bool isWon) {
    TellAll(&IBattleCtrl::OnTaskResult, isWon);
    if (isWon) PayReward();
    EventCenter::Dispatch(ConstKey::Event_BattleResult, isWon, static_cast<int>(level_->ID));
    if (isLeaving_) co_return; // the player has left, but still gets the reward
    if (isWon) co_await ShowResult(mission_ && mission_->modeType == ModeType::Main);
    GetCtrl<Roster>()->FreezeAllAIPuppet();
    ExitBattle(isWon ? OutGameStation::Win : OutGameStation::Fail);
}

Routine MissionBattle::ShowResult(bool isMainMission) {
    UIController& windows = UIController::Instance();
    windows.PopupWin(WinName::MainResultAdsPop, OpenFlag::Popup, {isMainMission});
    co_await RealSeconds(1); // gives the window time to become visible
    co_await Until([&windows] { return !windows.Get(WinName::MainResultAdsPop)->isVisiable(); });
}

void MissionBattle::PayReward() {
    if (!mission_) return;
    const MissionData& missionData = *mission_->missionData;
    auto& valueCtrl = *GetCtrl<BattleValueCtrl>();
    valueCtrl.battleSuccessedTasks = GetCtrl<BattleTaskCtrl>()->SuccessedTasks;
    auto reward = std::make_unique<GameResult>();
    reward->FirstCompleteMission = mission_->station != MissionStation::Complete;
    if (reward->FirstCompleteMission) {
        reward->MissionReward = missionData.gold;
        reward->exp = missionData.exp;
    }
    std::vector<GameTaskResult> completedTasks;
    for (const auto& task : valueCtrl.battleSuccessedTasks)
        completedTasks.push_back({task->item.taskName, task->item.param1});
    reward->HeadShotReward = static_cast<int64_t>(valueCtrl.sumBonus.value);
    reward->getHeadShotGold = reward->HeadShotReward > 0;
    InTransaction([&] {
        mission_->Complete(completedTasks);
        reward->EarnTotalReward();
    });
    valueCtrl.Result = std::move(reward);
}

void MissionBattle::Restart() {
    if (!isGroundLoaded_ || isLeaving_) return;
    StopRoutines();
    GetCtrl<MissionHud>()->AllowAiming(false);
    TellAll(&IBattleCtrl::Reset);
    GetCtrl<BattleValueCtrl>()->sumBonus.value = bonusBeforeNode_; // or the same kills would pay twice
    ScenePlaces::ClearSceneDesroyObj();
    TellAll(&IBattleCtrl::OnRestart, *level_);
    TellAll(&IBattleCtrl::OnRestartCurrentEvent, *Node());
    playRoutine_ = Run(PlayNodes());
}

// ---- The end ----

void MissionBattle::ExitBattle(OutGameStation exitReason) {
    if (!isGroundLoaded_ || std::exchange(isLeaving_, true)) return;
    if (Ref<BattleMoveItems> items = ScenePlaces::battleMoveItems()) items->EnableItems();
    StartOnRoot(ReturnToMainScreen(level_, exitReason, exitReason == OutGameStation::Break));
}

void MissionBattle::StopRoutines() {
    playRoutine_.Stop(); // first; otherwise, stopping a step would make `playRoutine_` start the next one
    for (RoutineHandle& routine : std::exchange(routines_, {})) routine.Stop();
    areTasksRunning_ = false;
    InitGlobalNpc::Instance().Dispose();
}

void MissionBattle::Clear() {
    if (!std::exchange(isGroundLoaded_, false)) return;
    StopRoutines();
    EventCenter::GetEvent(ConstKey::Event_LastBullt)->Unregister(this, &MissionBattle::OnLastBullt);
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Unregister(this, &MissionBattle::OnAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Unregister(this, &MissionBattle::OnRemoveBuff);
    BattleControllerBase::Clear();
    level_ = nullptr;
    isLeaving_ = false;
}

} // namespace game
