// Daily, weekly and career tasks. Other code reports what has happened. The task window collects the rewards.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "game/data/config/RankTables.h"
#include "game/data/player/TaskTables.h"
#include "game/progression/tasks/TaskRules.h"
#include "game/time/Deadline.h"

namespace game {

class HunterTaskSystem {
  public:
    HunterTaskSystem();

    // ---- What happened ----
    void BattleRecord(bool isWin); // a draw counts as won
    void KillPreyRecord(int preyID);
    void SpecialKillRecord(int killKind); // 1 = heart, 2 = brain
    void OpenChestRecord(int grade);
    void GetScoreRecord(int score);
    void GetScoreInCharpterRecord(int score, int groundId);
    void WinningStreakRecord(int streak);

    // ---- For the task window; "Event_RefreshHunterTask" is sent on a new day ----
    std::vector<std::shared_ptr<HunterTask>> CurShowTask;
    std::vector<std::shared_ptr<HunterPlayerTaskData>>& HunterPlayerTaskDatas;
    static int GetTaskPros(const HunterPlayerTaskData& row) { return TaskRules::CountOf(row); }
    // Grants the reward. Returns false if the task isn't complete or its reward was already collected.
    bool GetTaskAward(int taskID);
    std::map<int, int> GetTaskRedPoint() const; // number of tasks to collect, by tab
    void CheckShowPopup(); // shows one task that has changed since the last call, preferably a completed one
    int64_t SecondsToNextDay() const;
    int64_t SecondsToNextWeek() const;
    void TestRefreshTask(); // for developers: restarts the daily and weekly tasks

  private:
    struct ChangedTask { // for `CheckShowPopup`
        std::shared_ptr<HunterTask> task;
        int oldCount = 0, count = 0;
        bool isComplete = false;
    };
    // Updates the player's row of a task after something has happened.
    using UpdateRow = std::function<TaskRules::Change(HunterPlayerTaskData&, const HunterTask&)>;

    void RecordProgress(HunterTaskType type, const UpdateRow& updateRow);
    void AddChangedTask(const std::shared_ptr<HunterTask>& task, int oldCount, int count, bool isComplete);

    void CheckTaskRefresh();               // restarts tasks if a new day or week has begun
    void RefreshTask(bool includesWeekly); // restarts the daily tasks
    void ReplaceTasks(int groundId);       // gives the player the tasks for their newest ground
    void AddNewTasks();                    // adds the tasks that are new in this version
    void UpdateShownTasks();               // fills `CurShowTask`

    std::vector<ChangedTask> changedTasks_;
    Deadline dailyRefresh_, weeklyRefresh_;
};

} // namespace game
