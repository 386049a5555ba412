// Questions about the tasks that there are.
#pragma once

#include <memory>
#include <vector>

#include "game/data/Rows.h"
#include "game/progression/tasks/TaskRules.h"

namespace game::TaskQueries {

using Tasks = std::vector<std::shared_ptr<HunterTask>>;

constexpr int kDaily = 1, kWeekly = 2, kAchievement = 3; // `HunterTask::TaskTab`

inline Tasks GetHunterTasks(int chapter, bool isDaily) {
    return Table<HunterTask>().WhereList([=](const HunterTask& task) {
        return task.TaskTab == (isDaily ? kDaily : kWeekly) && task.TaskTour == chapter;
    });
}
inline Tasks GetAllAchieVement() {
    return Table<HunterTask>().WhereList([](const HunterTask& task) { return task.TaskTab == kAchievement; });
}
inline bool IsMax(int taskID, int count) {
    auto task = Row<HunterTask>(taskID);
    return task && count >= TaskRules::GoalOf(*task).target;
}

} // namespace game::TaskQueries
