// Whole notches of a wheel, for what moves by one thing at a time. A touchpad tells of a notch in many parts,
// and two fingers on it are never quite straight.
#pragma once

#include <cmath>
#include <utility>

#include "engine/base/Math.h"

namespace engine {

class WheelSteps {
  public:
    int Take(Vector2 scroll) { // 1: on, -1: back, 0: not yet
        constexpr float kNotch = 0.99f;
        const float by = std::abs(scroll.y) >= std::abs(scroll.x) ? -scroll.y : scroll.x;
        turned_ = turned_ * by < 0 ? by : turned_ + by;
        if (std::abs(turned_) < kNotch) return 0;
        return std::exchange(turned_, 0.0f) > 0 ? 1 : -1;
    }

  private:
    float turned_ = 0;
};

} // namespace engine
