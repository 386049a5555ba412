#pragma once

#include "engine/ui/EventSystem.h"
#include "game/core/Common.h"

namespace game {

// Returns the system that receives the player's touches.
inline EventSystem& CurrentInput() {
    return EventSystem::Current();
}

} // namespace game
