// How a shot animal leaves its route: it slides on, floats on water, or spins down if it is a bird.
#pragma once

#include "engine/animation/TimelinePlayer.h"
#include "engine/frame/Routine.h"
#include "game/core/Common.h"

namespace game {

// Stops the route and moves the animal to where it comes to rest, with its legs in `legDirection`.
Routine LeaveRoute(Ref<Transform> animal, Ref<TimelinePlayer> route, Vector3 legDirection);

// Returns the duration of this frame for an animal that was hit, in seconds. The game nearly stands still
// while a hit is shown, but the animal keeps moving slowly, so that the player sees it react.
float HitDeltaTime();

} // namespace game
