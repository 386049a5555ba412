// Shows where a bullet hit the ground instead of an animal: dust, torn grass or a splash, with its sound. So
// the player sees how far the shot was off.
#pragma once

#include "engine/physics/Physics.h"
#include "game/core/Common.h"

namespace game {

inline constexpr float kDustSeconds = 0.8f; // real seconds to look at it before the scope closes

void ShowGroundHit(const RayHit& hit, Vector3 shotDirection);

} // namespace game
