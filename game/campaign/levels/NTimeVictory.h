// The task to win the battle within a number of seconds. As a side task it earns a reward; among the tasks
// that lose a node it is a time limit.
#pragma once

#include "game/campaign/levels/GameTaskItem.h"

namespace game {

class NTimeVictory : public GameTaskItem {
  public:
    explicit NTimeVictory(const TaskItem& asked);

    float GetTotalTime() const { return setTime_; }
    float GetRemainTime() const { return setTime_ - timer_; }
    bool IsSuccess() override; // false until the battle is won or lost
    bool IsFail() override { return timer_ > setTime_; }
    void Dispose() override; // also stops the time

  private:
    void Count();

    const float setTime_;
    float timer_ = 0; // seconds of game time, without pauses
    bool refHud_ = true;
};

} // namespace game
