// One sound of the sound manager's. Whoever started it may end it, or fade its `audioSource`.
#pragma once

#include <memory>

#include "engine/audio/SoundSource.h"
#include "engine/frame/Timers.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(EAudioChannel, Music, Voice, Effect)
REFLECT_ENUM(EAudioLayer, Default, Bomb, Gun, Environment, BGM, Battle_Effect, UI_Effect, MainBGM, Death)

// Of one play, for who keeps its player: passed once that has been stopped, plays something else or is gone.
struct AuidoPlayPassHandle {
    bool passed = false;
    void Pass() { passed = true; }
};

class AudioPlayer : public engine::Component {
  public:
    EAudioChannel Channel{};
    EAudioLayer Layer{};
    Ref<SoundSource> audioSource;
    float mule = 1; // its own loudness, until it ends; `ApplyVolume` makes it heard
    void ApplyVolume();

    void Play(std::shared_ptr<SoundClip> clip, bool loop, float speed);
    void Stop();
    void Puase(); // it has as much time left afterwards as before
    void ContinuePlay();
    std::shared_ptr<AuidoPlayPassHandle> auidoPlayDisoiseHandle; // of the play that runs, or ran last

    void OnDestroyed() override;

    REFLECT(AudioPlayer, Component)

  private:
    friend class AudioManager;
    void ApplyMute();
    void Pass();
    void EndAfter(double seconds);

    float clipVolume = 1;
    engine::Cancellable end_;      // of a sound that plays once
    double endsAt_ = 0, left_ = 0; // by the game's clock; what was left when it was paused
    bool isPaused_ = false;
};

} // namespace game
