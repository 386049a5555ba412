// The sound of a prop, as stored in levels.
#pragma once

#include "game/presentation/sound/AudioName.h"

namespace game {

struct PropsAudio {
    AudioName name{};
    bool sendAI = false;                      // whether characters hear it
    float soundRadius = 5, soundLenth = 0.1f; // metres, seconds
    REFLECT(PropsAudio, void, name, sendAI, soundRadius, soundLenth)
};

} // namespace game
