// The task to win the battle within a number of seconds. As a side task it earns a reward; among the tasks
// that lose a node it is a time limit.
#pragma once

#include "game/campaign/levels/GameTaskItem.h"

namespace game {

class NTimeVictory : public GameTaskItem {
  public:
    explicit NTimeVictory(const TaskItem& taskItem);

    float GetTotalTime() const { return timeLimit_; }
    float GetRemainTime() const { return timeLimit_ - elapsedSeconds_; }
    bool IsSuccess() override; // false until the battle is won or lost
    bool IsFail() override { return elapsedSeconds_ > timeLimit_; }
    void Dispose() override; // also stops the time

  private:
    void AdvanceTimer();

    const float timeLimit_;
    float elapsedSeconds_ = 0; // in game time, without pauses
    bool mustRefreshHudAtTimeout_ = true;
};

} // namespace game
