// Plays a sound in a loop, at the volume of sound effects. Event_BGMuteAudio mutes it.
#pragma once

#include "engine/frame/Routine.h"
#include "game/presentation/sound/AudioController.h"

namespace game {

class LoopAudioCtrl : public Component {
  public:
    AudioName audioName{};
    void SetLoop(bool isLooping);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    REFLECT(LoopAudioCtrl, Component, audioName)

  protected:
    virtual void ScheduleSound() { StartSound(); }
    void StartSound();

  private:
    void SetMuted(bool isMuted);
    void ApplyVolume();
    Ref<SoundSource> audioSource_; // on its own object, created once
    bool isSoundStarted_ = false, isMuted_ = false;
};

// The same, but starts after `waitForSeconds`.
class LoopAudioWaitCtrl : public LoopAudioCtrl {
  public:
    float waitForSeconds = 0;
    void OnDisabled() override;

    REFLECT(LoopAudioWaitCtrl, LoopAudioCtrl, waitForSeconds)

  protected:
    void ScheduleSound() override;

  private:
    RoutineHandle delayedStart_;
    static Routine StartAfterWait(Ref<LoopAudioWaitCtrl> self);
};

} // namespace game
