// A sound source with a type. Follows the type's volume, and stops with it.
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
    void OnVolumeChanged(AudioType changed, float volume);
    void OnStopType(AudioType stopped);
};

} // namespace game
