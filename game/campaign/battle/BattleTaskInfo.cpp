#include "game/campaign/battle/BattleTaskInfo.h"

#include <algorithm>

#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"

namespace game {

namespace {

BattleTaskInfo::List Make(const std::vector<TaskItem>& items) {
    BattleTaskInfo::List tasks;
    for (const TaskItem& item : items)
        if (auto task = TaskKinds::Make(ToText(item.taskName), item)) tasks.push_back(std::move(task));
    return tasks;
}

void Tell(const BattleTaskInfo::List& tasks, std::function<void()> GameTaskItem::* moment) {
    for (const auto& task : tasks)
        if (const auto& told = (*task).*moment) told();
}

} // namespace

BattleTaskInfo::BattleTaskInfo(const NodeInfo& node)
    : taskSuccessList(Make(node.taskInfo.taskSuccessList)), taskFaildList(Make(node.taskInfo.taskFaildList)),
      taskBranchList(Make(node.taskInfo.taskBranchList)),
      asksNothing_(node.taskInfo.taskSuccessList.empty()) {}

BattleTaskInfo::~BattleTaskInfo() {
    Tell(taskBranchList, &GameTaskItem::OnBattleResult);
}

void BattleTaskInfo::Begain() {
    for (const List* tasks : {&taskBranchList, &taskSuccessList, &taskFaildList})
        for (const auto& task : *tasks)
            if (!std::exchange(task->IsStart, true) && task->OnBattleStart) task->OnBattleStart();
}

void BattleTaskInfo::OnGameUpdate() {
    for (const List* tasks : {&taskSuccessList, &taskFaildList, &taskBranchList})
        Tell(*tasks, &GameTaskItem::OnBattleRunning);
    for (const auto& task : taskBranchList) {
        if (task->HasSuccess || !task->IsSuccess()) continue;
        task->HasSuccess = true;
        EventCenter::Dispatch(ConstKey::BranchTaskComplete, task.get());
    }
    auto fails = [](const auto& task) { return task->IsFail(); };
    IsSuccess = asksNothing_ ||
                std::ranges::any_of(taskSuccessList, [](const auto& task) { return task->IsSuccess(); });
    IsFail = !IsSuccess &&
             (std::ranges::any_of(taskFaildList, fails) || std::ranges::any_of(taskSuccessList, fails));
}

} // namespace game
