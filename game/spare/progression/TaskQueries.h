// Queries about the tasks in the table `HunterTask`.
#pragma once

#include <memory>
#include <vector>

#include "game/data/Rows.h"
#include "game/progression/tasks/TaskRules.h"

namespace game::TaskQueries {

using Tasks = std::vector<std::shared_ptr<HunterTask>>;

inline Tasks GetHunterTasks(int groundId, bool isDaily) {
    return Table<HunterTask>().WhereList([=](const HunterTask& task) {
        return task.TaskTab == (isDaily ? TaskRules::Daily : TaskRules::Week) && task.TaskTour == groundId;
    });
}
inline Tasks GetAllAchieVement() {
    return Table<HunterTask>().WhereList(
        [](const HunterTask& task) { return task.TaskTab == TaskRules::AchieVement; });
}
inline bool IsMax(int taskID, int count) { // whether `count` reaches the task's goal
    auto task = Row<HunterTask>(taskID);
    return task && count >= TaskRules::GoalOf(*task).target;
}

} // namespace game::TaskQueries
