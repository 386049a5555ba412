#include "game/campaign/battle/BattleTaskInfo.h"

#include <algorithm>

#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

static BattleTaskInfo::List CreateTasks(const std::vector<TaskItem>& taskItems) {
    BattleTaskInfo::List tasks;
    for (const TaskItem& item : taskItems)
        if (auto task = GameTaskItem::Create(item)) tasks.push_back(std::move(task));
    return tasks;
}

BattleTaskInfo::BattleTaskInfo(const NodeInfo& node)
    : nodeInfo(node), taskSuccessList(CreateTasks(node.taskInfo.taskSuccessList)),
      taskFaildList(CreateTasks(node.taskInfo.taskFaildList)),
      taskBranchList(CreateTasks(node.taskInfo.taskBranchList)) {}

void BattleTaskInfo::ResetTask() {
    for (const List* tasks : {&taskBranchList, &taskSuccessList, &taskFaildList})
        for (const auto& task : *tasks)
            if (!std::exchange(task->IsStart, true) && task->OnBattleStart) task->OnBattleStart();
}

void BattleTaskInfo::Begain() {
    ResetTask();
    if (!std::exchange(isRunning_, true)) PlayNodeSounds();
}

// The first node, where the hunter arrives, has no music or ambient sound.
void BattleTaskInfo::PlayNodeSounds() const {
    AudioManager& audioManager = AudioManager::Instance();
    audioManager.StopChannel(EAudioChannel::Music);
    if (nodeInfo.nodeID == 0) {
        if (Ref<GamePlay> gamePlay = GamePlay::Instance()) gamePlay->PauseBGM();
        return;
    }
    if (nodeInfo.environmentMusic != EnvironmentMusic::None)
        audioManager.Play(EAudioChannel::Effect, EAudioLayer::Environment, ToText(nodeInfo.environmentMusic),
                          true);
    if (nodeInfo.bGMusic != BGMusic::None)
        audioManager.Play(EAudioChannel::Music, EAudioLayer::BGM, ToText(nodeInfo.bGMusic), true);
}

void BattleTaskInfo::OnGameUpdate() {
    if (!isRunning_) return;
    for (const auto& task : taskFaildList)
        if (task->OnBattleRunning) task->OnBattleRunning();
    for (const auto& task : taskSuccessList) {
        if (task->OnBattleRunning) task->OnBattleRunning();
        if (!task->IsSuccess()) continue;
        IsEnd = IsSuccess = true;
        break;
    }
    for (const auto& task : taskBranchList) {
        if (task->HasSuccess) continue;
        if (task->OnBattleRunning) task->OnBattleRunning();
        if (task->IsResultRun || !task->IsSuccess()) continue;
        task->HasSuccess = true;
        EventCenter::Dispatch(ConstKey::BranchTaskComplete, task.get());
    }
}

void BattleTaskInfo::OnNodeEnd() {
    isRunning_ = false;
    for (const List* tasks : {&taskBranchList, &taskSuccessList, &taskFaildList})
        for (const auto& task : *tasks)
            if (!task->item.isGlobalTask) task->Dispose();
}

void BattleTaskInfo::End() {
    isRunning_ = false;
    for (const auto& task : taskBranchList)
        if (task->OnBattleResult) task->OnBattleResult();
    for (const List* tasks : {&taskBranchList, &taskSuccessList, &taskFaildList})
        for (const auto& task : *tasks) task->Dispose();
}

void BattleTaskInfo::TransmitGlobalTask(const BattleTaskInfo& previousNodeTasks) {
    for (List BattleTaskInfo::* taskList :
         {&BattleTaskInfo::taskSuccessList, &BattleTaskInfo::taskFaildList, &BattleTaskInfo::taskBranchList})
        std::ranges::copy_if(previousNodeTasks.*taskList, std::back_inserter(this->*taskList),
                             [](const auto& task) { return task->item.isGlobalTask; });
}

} // namespace game
