// Plays one sound for `AudioManager`. The code that started it may stop it or fade its `audioSource`.
#pragma once

#include <memory>

#include "engine/audio/SoundSource.h"
#include "engine/frame/Timers.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(EAudioChannel, Music, Voice, Effect)
REFLECT_ENUM(EAudioLayer, Default, Bomb, Gun, Environment, BGM, Battle_Effect, UI_Effect, MainBGM, Death)

// Tells the code that started a sound whether its `AudioPlayer` still belongs to this sound. `passed` is set
// when the `AudioPlayer` is stopped, destroyed, or reused for another sound.
struct AuidoPlayPassHandle {
    bool passed = false;
    void Pass() { passed = true; }
};

class AudioPlayer : public Component {
  public:
    EAudioChannel Channel{};
    EAudioLayer Layer{};
    Ref<SoundSource> audioSource;
    float mule = 1; // volume factor of this sound until it ends; call `ApplyVolume` after a change
    void ApplyVolume();

    void Play(std::shared_ptr<SoundClip> clip, bool loop, float speed);
    void Stop();
    void Puase(); // also stops the timer that ends the sound
    void ContinuePlay();
    std::shared_ptr<AuidoPlayPassHandle> auidoPlayDisoiseHandle; // belongs to the current or the last sound

    void OnDestroyed() override;

    REFLECT(AudioPlayer, Component)

  private:
    friend class AudioManager;
    void ApplyMute();
    void InvalidateHandle();
    void ScheduleEnd(double seconds);

    float clipVolume = 1;  // volume factor of the clip, from `AudioManager::GetClipVolume`
    Cancellable endTimer_; // ends a sound without loop
    double endTime_ = 0, secondsLeftAtPause_ = 0; // of the sound, in game time
    bool isPaused_ = false;
};

} // namespace game
