#include "game/progression/tasks/TaskRules.h"

#include <algorithm>

#include "game/core/Util.h"

namespace game::TaskRules {

namespace {

int* FindCountField(HunterPlayerTaskData& row) {
    switch (static_cast<HunterTaskType>(row.Type)) {
    case HunterTaskType::Battle: return &row.IsWin;
    case HunterTaskType::Chest: return &row.OpenChestCount;
    case HunterTaskType::KillPrey: return &row.KillPreyCount;
    case HunterTaskType::GetScore: return &row.GetScore;
    case HunterTaskType::WinningStreak: return &row.WinningStreakCount;
    case HunterTaskType::SpecialKill: return &row.SpecialKillCount;
    case HunterTaskType::None: break;
    }
    return nullptr;
}

// Returns whether an event counts for the task. `subject`: as for `CountOne`.
bool IsCounted(const HunterPlayerTaskData& row, int subject) {
    switch (static_cast<HunterTaskType>(row.Type)) {
    case HunterTaskType::Battle: return row.WinType == 1 || subject == 1;
    case HunterTaskType::Chest: return row.OpenChestClass == 0 || row.OpenChestClass == subject;
    case HunterTaskType::KillPrey: return row.KillPreyID == 1 || row.KillPreyID == subject;
    case HunterTaskType::SpecialKill: return row.SpecialKillType == subject;
    default: return false;
    }
}

// Returns whether a completed task keeps counting until its reward is taken. Achievements do, except those
// for one kind of chest or animal.
bool KeepsCounting(const HunterPlayerTaskData& row, const HunterTask& task) {
    const auto type = static_cast<HunterTaskType>(row.Type);
    bool isForOneKind = (type == HunterTaskType::Chest && row.OpenChestClass != 0) ||
                        (type == HunterTaskType::KillPrey && row.KillPreyID != 1);
    return task.TaskTab == AchieVement && !isForOneKind;
}

int64_t Midnight(DateTime localTime, int daysLater) {
    return static_cast<int64_t>(localTime.Date().AddDays(daysLater).LocalToUtc().ToUnix());
}

} // namespace

Goal GoalOf(const HunterTask& task) {
    std::vector<std::string_view> numbers = Util::Split(task.TaskArg, '_');
    const int subject = Util::ToInt(numbers[0]);
    if (task.TaskType == static_cast<int>(HunterTaskType::WinningStreak)) return {subject, subject};
    return {subject, numbers.size() > 1 ? Util::ToInt(numbers[1]) : 0};
}

int CountOf(const HunterPlayerTaskData& row) {
    const int* count = FindCountField(const_cast<HunterPlayerTaskData&>(row));
    return count ? *count : -1;
}

HunterPlayerTaskData NewRow(const HunterTask& task) {
    HunterPlayerTaskData row;
    row.TaskID = task.ID;
    row.TaskTab = task.TaskTab;
    row.Type = task.TaskType;
    row.WinType = row.OpenChestClass = row.KillPreyID = row.GetScoreType = row.SpecialKillType =
        GoalOf(task).subject;
    return row;
}

// ---- Something happened ----

Change CountOne(HunterPlayerTaskData& row, const HunterTask& task, int subject) {
    if (!IsCounted(row, subject)) return Change::None;
    int& count = *FindCountField(row);
    const int target = GoalOf(task).target;
    if (count + 1 < target) return ++count, Change::Progress;
    if (row.State == Closed || (row.State == Reached && !KeepsCounting(row, task))) return Change::None;
    row.State = Reached;
    count = task.TaskTab == AchieVement ? count + 1 : target;
    return Change::Reached;
}

// The score may fall, but a completed task stays complete.
Change SetScore(HunterPlayerTaskData& row, const HunterTask& task, int score) {
    if (row.State == Closed) return Change::None;
    row.GetScore = score;
    if (score < GoalOf(task).target) return Change::Progress;
    if (row.State == Reached) return Change::Silent;
    row.State = Reached;
    return Change::Reached;
}

// Each win counts as progress, but the task is only complete after enough wins in a row.
Change CountWin(HunterPlayerTaskData& row, const HunterTask& task, int streak) {
    if (row.State != Running) return Change::None;
    const int target = GoalOf(task).target;
    if (streak < target) {
        row.WinningStreakCount = std::min(row.WinningStreakCount + 1, target - 1);
        return Change::Progress;
    }
    row.WinningStreakCount = streak;
    row.State = Reached;
    return Change::Reached;
}

// ---- The reward was taken ----

void MoveToNext(HunterPlayerTaskData& row, const HunterTask& task, const HunterTask* nextTask, int score) {
    if (!nextTask) {
        row.State = Closed;
        return;
    }
    const auto nextTaskType = static_cast<HunterTaskType>(nextTask->TaskType);
    const Goal goal = GoalOf(*nextTask);
    const bool isStreakTask = nextTaskType == HunterTaskType::WinningStreak;
    if (nextTask->TaskType != row.Type || (!isStreakTask && goal.subject != GoalOf(task).subject)) {
        const int rowId = row.ID; // the next task counts something else, from 0
        row = NewRow(*nextTask);
        row.ID = rowId;
    }
    row.TaskID = nextTask->ID;
    if (nextTaskType == HunterTaskType::GetScore) row.GetScore = score;
    row.State = CountOf(row) >= goal.target ? Reached : Running;
}

// ---- A new day ----

void Restart(HunterPlayerTaskData& row) {
    row.State = Running;
    row.IsWin = row.OpenChestCount = row.KillPreyCount = row.GetScore = row.WinningStreakCount =
        row.SpecialKillCount = 0;
}

int64_t NextDay(DateTime localTime) {
    return Midnight(localTime, 1);
}

int64_t NextWeek(DateTime localTime) {
    constexpr double kDay = 86400;
    const DateTime aMonday(2001, 1, 1);
    const int daysSinceMonday = static_cast<int>((localTime.Date() - aMonday) / kDay);
    return Midnight(localTime, 7 - daysSinceMonday % 7);
}

} // namespace game::TaskRules
