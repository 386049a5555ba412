// One recorded touch, played again while its animal's route goes on.
#pragma once

#include <functional>

#include "game/battle/AimInput.h"
#include "game/battle/RecordedPlays.h"

namespace game {

class TouchReplay {
  public:
    explicit TouchReplay(const BRShootInfo& shot, float scale = 1) : scale(scale), shot_(shot) {}
    float scale; // brings the recorded places to this screen, which may take another shape meanwhile

    // Once a frame, with the route's time: one thing at a time, late ones skipped, but never press or
    // release. Between two samples the crosshair glides, as no frame falls on them. `arm` gives the rifle the
    // recorded shot, just before a release that fires.
    void Follow(double time, AimInput& input, const std::function<void()>& arm);
    void LiftRifle(AimInput& input); // already now, unless it is up
    bool Done() const { return next_ >= shot_.Operate.size(); }

  private:
    const BRShootInfo& shot_;
    size_t next_ = 0;
};

} // namespace game
