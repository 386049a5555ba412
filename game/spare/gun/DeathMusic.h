#pragma once

#include "engine/frame/Routine.h"
#include "game/core/Common.h"

namespace game {

class HuntAITransform;

// Half a second after a deadly shot, plays the death sound of a deer, bear or wolf. Other animals have none.
Routine WaitPlayDeathMusic(const HuntAITransform& view);

} // namespace game
