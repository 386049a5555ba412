#include "game/campaign/battle/BattleTaskCtrl.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"

namespace game {

void BattleTaskCtrl::Init(const LevelInfo& level) {
    Dispose();
    EventCenter::GetEvent(ConstKey::StartTask)->Register(this, &BattleTaskCtrl::OnStartTask);
    for (const NodeInfo& node : level.nodeInfos) {
        auto nodeTasks = std::make_unique<BattleTaskInfo>(node);
        const TaskInfo& levelTasks = node.taskInfo;
        if (nodeTasks->taskSuccessList.size() + nodeTasks->taskFaildList.size() +
                nodeTasks->taskBranchList.size() <
            levelTasks.taskSuccessList.size() + levelTasks.taskFaildList.size() +
                levelTasks.taskBranchList.size())
            Log::Error(FormatText("Hunt/leveldata/{0}.json: node {1} has a task of an unknown kind", level.ID,
                                  node.nodeID));
        if (!battleTaskInfos.empty()) nodeTasks->TransmitGlobalTask(*battleTaskInfos.back());
        battleTaskInfos.push_back(std::move(nodeTasks));
    }
    if (!battleTaskInfos.empty()) BranchTasks = battleTaskInfos.front()->taskBranchList;
}

void BattleTaskCtrl::OnNextEvent(const NodeInfo*, const NodeInfo& node) {
    if (CurBattleTaskInfo) CurBattleTaskInfo->OnNodeEnd();
    CurBattleTaskInfo = nullptr;
    for (const auto& nodeTasks : battleTaskInfos)
        if (&nodeTasks->nodeInfo == &node) CurBattleTaskInfo = nodeTasks.get();
    BranchTasks = GetCurNodeTaskItems();
}

std::string BattleTaskCtrl::CurNodeTitle() const {
    return CurBattleTaskInfo ? CurBattleTaskInfo->nodeInfo.nodeTitle : "";
}
std::string BattleTaskCtrl::CurNodeDescrip() const {
    return CurBattleTaskInfo ? CurBattleTaskInfo->nodeInfo.nodeDescrip : "";
}
BattleTaskInfo::List BattleTaskCtrl::GetCurNodeTaskItems() const {
    return CurBattleTaskInfo ? CurBattleTaskInfo->taskBranchList : BattleTaskInfo::List();
}

void BattleTaskCtrl::OnStartTask() {
    if (CurBattleTaskInfo) CurBattleTaskInfo->ResetTask();
}

void BattleTaskCtrl::Begain() {
    if (!CurBattleTaskInfo) return;
    CurBattleTaskInfo->Begain();
    // A node without a task is won at once.
    if (CurBattleTaskInfo->nodeInfo.taskInfo.taskSuccessList.empty()) NextNode();
}

void BattleTaskCtrl::Update() {
    if (!CurBattleTaskInfo || CurBattleTaskInfo->IsEnd) return;
    CurBattleTaskInfo->OnGameUpdate();
    if (!CurBattleTaskInfo->IsEnd) EndNodeIfTaskFailed();
}

void BattleTaskCtrl::EndNodeIfTaskFailed() {
    for (const auto* tasks : {&CurBattleTaskInfo->taskFaildList, &CurBattleTaskInfo->taskSuccessList})
        for (const auto& task : *tasks) {
            if (!task->IsFail()) continue;
            CurBattleTaskInfo->faildTaskItem = task;
            CurBattleTaskInfo->IsEnd = CurBattleTaskInfo->IsFail = true;
            return AddFailedTask(task);
        }
}

void BattleTaskCtrl::NextNode() {
    if (CurBattleTaskInfo) CurBattleTaskInfo->IsEnd = CurBattleTaskInfo->IsSuccess = true;
}

void BattleTaskCtrl::FailNode() {
    if (CurBattleTaskInfo && !CurBattleTaskInfo->IsEnd)
        CurBattleTaskInfo->IsEnd = CurBattleTaskInfo->IsFail = true;
}

// Some side tasks, such as a time limit for the whole battle, can only be judged now.
void BattleTaskCtrl::OnTaskResult(bool) {
    IsGameResult = true;
    for (const auto& nodeTasks : battleTaskInfos)
        for (const auto& task : nodeTasks->taskBranchList) {
            if (!task->IsStart) continue;
            if (!task->HasSuccess && task->IsResultRun) task->HasSuccess = task->IsSuccess();
            if (task->HasSuccess && std::ranges::find(SuccessedTasks, task) == SuccessedTasks.end())
                AddSuccessedTask(task);
        }
}

void BattleTaskCtrl::GameEnd() {
    for (const auto& nodeTasks : battleTaskInfos) nodeTasks->End();
}

void BattleTaskCtrl::Dispose() {
    EventCenter::GetEvent(ConstKey::StartTask)->Unregister(this, &BattleTaskCtrl::OnStartTask);
    GameEnd();
    CurBattleTaskInfo = nullptr;
    battleTaskInfos.clear();
    failedTasks.clear();
    SuccessedTasks.clear();
    BranchTasks.clear();
    IsGameResult = false;
}

} // namespace game
