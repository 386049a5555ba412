#include "game/campaign/battle/MissionBattle.h"

#include "engine/base/Log.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/battle/BattleHuntUICtrl.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/battle/BattleTaskInfo.h"
#include "game/campaign/battle/NodeSteps.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AIBase.h"
#include "game/world/levels/Mission.h"

namespace game {

MissionBattle::MissionBattle() = default;
MissionBattle::~MissionBattle() = default;

const NodeInfo* MissionBattle::Node() const {
    return isThere_ ? &level_->nodeInfos[node_] : nullptr;
}

// ---- The way in ----

void MissionBattle::EnterBattle(Mission& mission, int weaponID, int node) {
    if (!CanEnterBattle(mission)) return;
    std::shared_ptr<const LevelInfo> level = mission.levelData();
    if (node < 0 || node >= static_cast<int>(level->nodeInfos.size()))
        return engine::Log::Error(FormatText("mission {0} has no node {1}", mission.missionID, node));
    level_ = std::move(level);
    node_ = static_cast<size_t>(node);
    weaponID_ = weaponID;
    GoTo(level_->sceneName, [this] { Begin(); });
}

void MissionBattle::Begin() {
    isThere_ = true;
    Append(std::make_unique<BattleAICtrl>());
    Append(std::make_unique<BattlePlayerCtrl>());
    Append(std::make_unique<BattleHuntUICtrl>());
    Append(std::make_unique<BattleTimerCtrl>());
    Append(std::make_unique<BattleEffectCtrl>());
    BattlePrepare(*level_);
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Register(this, &MissionBattle::OnAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Register(this, &MissionBattle::OnRemoveBuff);
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Register(this, &MissionBattle::OnAiDead);
    TellAll(&IBattleCtrl::StartBattle, *level_);
    TellAll(&IBattleCtrl::OnRestart, *level_);
    BattleController::Instance().GameStation = GameStation::Battle;
    EventCenter::Dispatch(ConstKey::Event_BattleStart, static_cast<int>(level_->ID));
    Run(Play());
}

RoutineHandle MissionBattle::Run(Routine routine) {
    std::erase_if(routines_, [](const RoutineHandle& each) { return !each.Running(); });
    routines_.push_back(StartOnRoot(std::move(routine)));
    return routines_.back();
}

// ---- From node to node ----

Routine MissionBattle::Play() {
    auto& hunter = *GetCtrl<BattlePlayerCtrl>();
    const NodeInfo* last = nullptr;
    while (true) {
        const NodeInfo& node = *Node();
        TellAll(&IBattleCtrl::OnNextEvent, last, node);
        EventCenter::Dispatch(ConstKey::Event_ChangeCurrentEvent, {level_, &node});
        for (const auto& [flag, step] : kNodeSteps)
            if (static_cast<int>(node.playerInfo.nodeQueue) & static_cast<int>(flag))
                co_await Run(step(*this, node)); // when it fails, the node goes on without it
        tasks_ = std::make_unique<BattleTaskInfo>(node);
        tasks_->Begain();
        hunter.SwitchCanBeControl(true);
        for (; !tasks_->IsEnd(); co_await NextFrame()) {
            if (isLeaving_) co_return;
            tasks_->OnGameUpdate();
        }
        hunter.SwitchCanBeControl(false);
        if (tasks_->IsFail || node_ + 1 == level_->nodeInfos.size()) break;
        last = &node;
        ++node_;
    }
    const bool isWon = tasks_->IsSuccess;
    TellAll(&IBattleCtrl::OnTaskResult, isWon);
    EventCenter::Dispatch(ConstKey::Event_BattleResult, isWon, static_cast<int>(level_->ID));
    ExitBattle(isWon ? OutGameStation::Win : OutGameStation::Fail);
}

void MissionBattle::Restart() {
    if (!isThere_) return;
    Stop();
    TellAll(&IBattleCtrl::OnRestart, *level_);
    TellAll(&IBattleCtrl::OnRestartCurrentEvent, *Node());
    Run(Play());
}

void MissionBattle::Pause() {
    TellAll(&IBattleCtrl::OnPause);
}
void MissionBattle::Continue() {
    TellAll(&IBattleCtrl::OnContinue);
}

void MissionBattle::OnAiDead(Ref<AIBase> ai, Ref<IHitObject>, const std::vector<KillWayInfo>&) {
    std::erase_if(events_, [](const auto& event) { return event->IsComplete(); });
    if (!ai->AiInfo.isDieSendEvent) return;
    for (const PointEvent& event : ai->AiInfo.dieSendEventItems)
        if (auto running = DoAction(event, *ai)) events_.push_back(std::move(running));
}

// ---- The end ----

void MissionBattle::ExitBattle(OutGameStation station) {
    if (isThere_ && !std::exchange(isLeaving_, true)) StartOnRoot(GoHome(level_, station));
}

void MissionBattle::Stop() {
    for (RoutineHandle& routine : std::exchange(routines_, {})) routine.Stop();
    tasks_ = nullptr;
    events_.clear();
}

void MissionBattle::Clear() {
    if (!std::exchange(isThere_, false)) return;
    Stop();
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Unregister(this, &MissionBattle::OnAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Unregister(this, &MissionBattle::OnRemoveBuff);
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Unregister(this, &MissionBattle::OnAiDead);
    BattleControllerBase::Clear();
    level_ = nullptr;
    isLeaving_ = false;
}

} // namespace game
