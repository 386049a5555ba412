// Returns a random point in the unit disc, evenly distributed.
#pragma once

#include <cmath>
#include <numbers>

#include "engine/base/Math.h"
#include "engine/base/Random.h"
#include "game/core/Common.h"

namespace game {

inline Vector2 RandomInDisc() {
    const float angle = Random::Float(0.f, 2 * std::numbers::pi_v<float>);
    return std::sqrt(Random::Float(0.f, 1.f)) * Vector2(std::cos(angle), std::sin(angle));
}

} // namespace game
