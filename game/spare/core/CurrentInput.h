#pragma once

#include "engine/ui/EventSystem.h"

namespace game {

// Returns the system that receives the player's touches.
inline engine::EventSystem& CurrentInput() {
    return engine::EventSystem::Current();
}

} // namespace game
