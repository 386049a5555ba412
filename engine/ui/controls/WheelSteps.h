// Turns wheel movements into whole steps, for controls that move by one item at a time. A touchpad reports a
// notch in many small parts, and never scrolls exactly along one axis.
#pragma once

#include <cmath>
#include <utility>

#include "engine/base/Math.h"

namespace engine {

class WheelSteps {
  public:
    int Take(Vector2 scroll) { // 1 = next, -1 = previous, 0 = no whole step yet
        constexpr float kFullNotch = 0.99f;
        const float notches = std::abs(scroll.y) >= std::abs(scroll.x) ? -scroll.y : scroll.x;
        pendingNotches_ = pendingNotches_ * notches < 0 ? notches : pendingNotches_ + notches;
        if (std::abs(pendingNotches_) < kFullNotch) return 0;
        return std::exchange(pendingNotches_, 0.0f) > 0 ? 1 : -1;
    }

  private:
    float pendingNotches_ = 0;
};

} // namespace engine
