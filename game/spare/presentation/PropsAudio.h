// What a thing in a level sounds like, as levels may have it.
#pragma once

#include "game/presentation/sound/AudioName.h"

namespace game {

struct PropsAudio {
    AudioName name{};
    bool sendAI = false;                      // they hear it
    float soundRadius = 5, soundLenth = 0.1f; // metres, seconds
    REFLECT(PropsAudio, void, name, sendAI, soundRadius, soundLenth)
};

} // namespace game
