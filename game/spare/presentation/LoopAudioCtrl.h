// One sound over and over, as loud as the player wants effects to be. While a great moment is shown, it is
// silent.
#pragma once

#include "engine/frame/Routine.h"
#include "game/presentation/sound/AudioController.h"

namespace game {

class LoopAudioCtrl : public engine::Component {
  public:
    AudioName audioName{};
    void SetLoop(bool value);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    REFLECT(LoopAudioCtrl, Component, audioName)

  protected:
    virtual void Begin() { Start(); }
    void Start();

  private:
    void Mute(bool mute);
    void Apply();
    Ref<SoundSource> audioSource_; // an object of its own, made once
    bool isStarted_ = false, isMuted_ = false;
};

// The same after a while: a bird that isn't heard at once.
class LoopAudioWaitCtrl : public LoopAudioCtrl {
  public:
    float waitForSeconds = 0;
    void OnDisabled() override;

    REFLECT(LoopAudioWaitCtrl, LoopAudioCtrl, waitForSeconds)

  protected:
    void Begin() override;

  private:
    engine::RoutineHandle waiting_;
    static Routine Wait(Ref<LoopAudioWaitCtrl> self);
};

} // namespace game
