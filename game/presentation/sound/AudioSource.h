// A sound source of a kind: as loud as its kind is to be, and stopped with it.
#pragma once

#include <string>

#include "engine/audio/SoundSource.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(AudioType, Effect, Music, Environmental, AI, CAR, Helicopter, Fire, Dog, Button)

class AudioSource : public SoundSource {
  public:
    std::string ID; // its own unless the template names one
    AudioType type{};

    void OnCreated() override;

    REFLECT(AudioSource, SoundSource, ID, type)

  private:
    void OnVolumeChanged(AudioType changed, float volume);
    void OnStopType(AudioType stopped);
};

} // namespace game
