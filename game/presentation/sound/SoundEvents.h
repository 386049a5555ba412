// What sounds hear from scenes.
#pragma once

#include "game/core/GameEvent.h"

namespace game {

namespace ConstKey {

// True: a scene with sounds of its own begins, and others are silent.
inline constexpr EventName<bool> Event_BGMuteAudio{"Event_BGMuteAudio"};

} // namespace ConstKey
} // namespace game
