// The rules by which hunts, chests and scores change the rows of the player's tasks.
#pragma once

#include <cstdint>

#include "game/core/DateTime.h"
#include "game/data/config/RankTables.h"
#include "game/data/player/TaskTables.h"

namespace game {

REFLECT_ENUM(HunterTaskType, None, Battle, Chest, KillPrey, GetScore, WinningStreak, SpecialKill)

namespace TaskRules {

enum E_TaskType { Daily = 1, Week, AchieVement };     // values of `HunterTask::TaskTab`
enum State { Closed = -1, Running = 0, Reached = 1 }; // `Reached`: complete; `Closed`: the reward was taken

// Read from `HunterTask::TaskArg`, such as "123_5": what counts, here an animal, and how many are needed. For
// a winning streak, the first number is the target, and the second one is ignored.
struct Goal {
    int subject = 0, target = 0;
};
Goal GoalOf(const HunterTask& task);
int CountOf(const HunterPlayerTaskData& row); // -1 if the type is unknown
HunterPlayerTaskData NewRow(const HunterTask& task);

// ---- Something happened ----
// `None`: the row is unchanged; `Silent`: the player isn't told.
enum class Change { None, Silent, Progress, Reached };
// Counts one match, chest, kill or special kill. `subject`: 1 for a match that wasn't lost; the chest's
// grade; the animal's ID; the kind of special kill.
Change CountOne(HunterPlayerTaskData& row, const HunterTask& task, int subject);
Change SetScore(HunterPlayerTaskData& row, const HunterTask& task, int score);
Change CountWin(HunterPlayerTaskData& row, const HunterTask& task, int streak);

// ---- The reward was taken ----
// `nextTask`: the following task, or null. `score`: the player's score on the ground that `nextTask` names.
void MoveToNext(HunterPlayerTaskData& row, const HunterTask& task, const HunterTask* nextTask, int score);

// ---- A new day ----
void Restart(HunterPlayerTaskData& row);
// The next midnight, and the midnight that begins the next Monday, in Unix seconds.
int64_t NextDay(DateTime localTime);
int64_t NextWeek(DateTime localTime);

} // namespace TaskRules
} // namespace game
