// Where a bullet ends that met no animal: dust, torn grass, a splash, and how that sounds. So the hunter
// learns how far beside he was.
#pragma once

#include "engine/physics/Physics.h"
#include "game/core/Common.h"

namespace game {

inline constexpr float kDustSeen = 0.8f; // seconds of the player's, before the scope closes

void ShowGroundHit(const engine::RayHit& hit, Vector3 dir);

} // namespace game
