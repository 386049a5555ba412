// Returns a random point in the unit disc, evenly distributed.
#pragma once

#include <cmath>
#include <numbers>

#include "engine/base/Math.h"
#include "engine/base/Random.h"

namespace game {

inline engine::Vector2 RandomInDisc() {
    const float angle = engine::Random::Float(0.f, 2 * std::numbers::pi_v<float>);
    return std::sqrt(engine::Random::Float(0.f, 1.f)) * engine::Vector2(std::cos(angle), std::sin(angle));
}

} // namespace game
