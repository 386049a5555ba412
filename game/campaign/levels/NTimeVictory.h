// To win the battle within so many seconds. As a side task it pays, among those that lose a node it is a
// limit.
#pragma once

#include "game/campaign/levels/GameTaskItem.h"

namespace game {

class NTimeVictory : public GameTaskItem {
  public:
    explicit NTimeVictory(const TaskItem& asked);

    float GetTotalTime() const { return setTime_; }
    float GetRemainTime() const { return setTime_ - timer_; }
    bool IsSuccess() override; // not before the battle is decided
    bool IsFail() override { return timer_ > setTime_; }
    void Dispose() override; // the time stands

  private:
    void Count();

    const float setTime_;
    float timer_ = 0; // of the game, without its pauses
    bool refHud_ = true;
};

} // namespace game
