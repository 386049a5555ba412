// Daily, weekly and career tasks. Whoever makes something happen tells it here; the task window collects.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "game/data/config/RankTables.h"
#include "game/data/player/TaskTables.h"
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
    static int GetTaskPros(const HunterPlayerTaskData& row);
    bool GetTaskAward(int taskID);              // false when that task isn't reached, or was paid
    std::map<int, int> GetTaskRedPoint() const; // by tab: reached and not collected
    void CheckShowPopup(); // shows one of the news since the last call, a reached task before others

  private:
    void CheckTaskRefresh();
    Deadline day_, week_;
};

} // namespace game
