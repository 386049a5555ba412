#pragma once

#include "engine/ui/EventSystem.h"

namespace game {

// What hears the player's fingers.
inline engine::EventSystem& CurrentInput() {
    return engine::EventSystem::Current();
}

} // namespace game
