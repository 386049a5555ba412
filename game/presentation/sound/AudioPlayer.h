// One sound of the sound manager's. Whoever started it may end it, or fade its `audioSource`.
#pragma once

#include "engine/audio/SoundSource.h"
#include "engine/frame/Timers.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(EAudioChannel, Music, Voice, Effect)
REFLECT_ENUM(EAudioLayer, Default, Bomb, Gun, Environment, BGM, Battle_Effect, UI_Effect, MainBGM, Death)

class AudioPlayer : public engine::Component {
  public:
    EAudioChannel Channel{};
    EAudioLayer Layer{};
    Ref<SoundSource> audioSource;
    float mule = 1; // its own loudness, until it ends; `ApplyVolume` makes it heard
    void ApplyVolume();

    void Play(std::shared_ptr<SoundClip> clip, bool loop, float speed);
    void Stop();

    REFLECT(AudioPlayer, Component)

  private:
    friend class AudioManager;
    void ApplyMute();

    float clipVolume = 1;
    engine::Cancellable end_; // of a sound that plays once
};

} // namespace game
