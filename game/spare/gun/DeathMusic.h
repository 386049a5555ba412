#pragma once

#include "engine/frame/Routine.h"
#include "game/core/Common.h"

namespace game {

class HuntAITransform;

// Plays the death sound of a deer, bear or wolf, half a second after the shot. An older version:
// `BattleHuntTaskCtrl` now plays a sound for every animal.
Routine WaitPlayDeathMusic(const HuntAITransform& animal);

} // namespace game
