// Where a shot animal goes from its route: whoever ran slides on, whoever waded floats, birds spin down.
#pragma once

#include "engine/animation/TimelinePlayer.h"
#include "engine/frame/Routine.h"
#include "game/core/Common.h"

namespace game {

// Takes the animal off its route, which stops, and moves it to where it comes to lie. `legs`: to which side.
Routine LastSteps(Ref<Transform> animal, Ref<TimelinePlayer> route, Vector3 legs);

// The seconds of this frame for an animal that was hit. The game nearly stands still to show the hit; the
// animal moves on, slowly: that is what there is to see.
float HitTime();

} // namespace game
