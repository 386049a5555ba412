// Daily, weekly and career tasks. Whoever makes something happen tells it here; the task window collects.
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
    void SpecialKillRecord(int kind); // 1 heart, 2 brain
    void OpenChestRecord(int grade);
    void GetScoreRecord(int score);
    void GetScoreInCharpterRecord(int score, int ground);
    void WinningStreakRecord(int streak);

    // ---- For the task window; "Event_RefreshHunterTask" tells of a new day ----
    std::vector<std::shared_ptr<HunterTask>> CurShowTask;
    std::vector<std::shared_ptr<HunterPlayerTaskData>>& HunterPlayerTaskDatas;
    static int GetTaskPros(const HunterPlayerTaskData& row) { return TaskRules::CountOf(row); }
    bool GetTaskAward(int taskID);              // false when that task isn't reached, or was paid
    std::map<int, int> GetTaskRedPoint() const; // by tab: reached and not collected
    void CheckShowPopup(); // shows one of the news since the last call, a reached task before others
    int64_t SecondsToNextDay() const;
    int64_t SecondsToNextWeek() const;
    void TestRefreshTask(); // for developers: all of them begin anew

  private:
    struct News {
        std::shared_ptr<HunterTask> task;
        int before = 0, count = 0;
        bool isReached = false;
    };
    using Rule = std::function<TaskRules::Change(HunterPlayerTaskData&, const HunterTask&)>;

    void Record(HunterTaskType type, const Rule& rule);
    void Tell(const std::shared_ptr<HunterTask>& task, int before, int count, bool reached);

    void CheckTaskRefresh();
    void RefreshTask(bool isAll);
    void OfferTasksOf(int ground); // instead of all that there were
    void TakeUpNewTasks();         // of a table that has grown
    void ShowTasks();

    std::vector<News> news_;
    Deadline day_, week_;
};

} // namespace game
