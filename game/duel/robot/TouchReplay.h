// Replays a recorded touch, in step with the route of its animal.
#pragma once

#include <functional>

#include "game/battle/AimInput.h"
#include "game/battle/RecordedPlays.h"

namespace game {

class TouchReplay {
  public:
    explicit TouchReplay(const BRShootInfo& shot, float scale = 1) : scale(scale), shot_(shot) {}
    float scale; // from the recorded positions to this screen; set it anew when the window is resized

    // Call it once per frame with the route's time. Each call does one thing: press, move or release. Late
    // moves are skipped, but never the press or the release. Positions between two samples are interpolated.
    // `beforeFire` is called just before a release that fires, to load the recorded shot into the rifle.
    void Follow(double routeTime, AimInput& input, const std::function<void()>& beforeFire);
    void PressNow(AimInput& input); // presses at once, unless the touch has already begun
    bool IsDone() const { return nextSampleIndex_ >= shot_.Operate.size(); }

  private:
    const BRShootInfo& shot_;
    size_t nextSampleIndex_ = 0; // index in `shot_.Operate`
};

} // namespace game
