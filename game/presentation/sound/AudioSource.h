// A sound source with a type, which can be stopped by its type. In a scene, sources of the types Music,
// Effect and Button follow the player's settings, and the others keep their own volume.
#pragma once

#include <string>

#include "engine/audio/SoundSource.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(AudioType, Effect, Music, Environmental, AI, CAR, Helicopter, Fire, Dog, Button)

class AudioSource : public SoundSource {
  public:
    std::string ID; // from the template, or a running number
    AudioType type{};

    void OnCreated() override;

    REFLECT(AudioSource, SoundSource, ID, type)

  private:
    void OnVolumeChanged(AudioType changedType, float newVolume);
    void OnStopType(AudioType stoppedType);
};

} // namespace game
