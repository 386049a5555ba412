#include "game/spare/presentation/LoopAudioCtrl.h"

#include "engine/scene/World.h"
#include "game/core/EventCenter.h"
#include "game/presentation/sound/SoundEvents.h"

namespace game {

REGISTER_COMPONENT(LoopAudioCtrl)
REGISTER_COMPONENT(LoopAudioWaitCtrl)

void LoopAudioCtrl::OnEnabled() {
    AudioController::Instance().OnEffectVolumeChanged.Add(this, &LoopAudioCtrl::ApplyVolume);
    EventCenter::GetEvent(ConstKey::Event_BGMuteAudio)->Register(this, &LoopAudioCtrl::SetMuted);
    ScheduleSound();
}

void LoopAudioCtrl::OnDisabled() {
    AudioController::Instance().OnEffectVolumeChanged.Remove(this, &LoopAudioCtrl::ApplyVolume);
    EventCenter::GetEvent(ConstKey::Event_BGMuteAudio)->Unregister(this, &LoopAudioCtrl::SetMuted);
    if (audioSource_) audioSource_->Stop();
    isSoundStarted_ = isMuted_ = false;
}

void LoopAudioCtrl::OnDestroyed() {
    if (audioSource_) Destroy(audioSource_->object);
}

void LoopAudioCtrl::StartSound() {
    isSoundStarted_ = true;
    if (audioSource_)
        audioSource_->Play();
    else
        audioSource_ = AudioController::Instance().PlayReturnAudiosource(audioName, true);
    ApplyVolume();
}

void LoopAudioCtrl::SetLoop(bool isLooping) {
    if (audioSource_) audioSource_->loop = isLooping;
}

void LoopAudioCtrl::SetMuted(bool isMuted) {
    isMuted_ = isMuted;
    if (!isMuted && isSoundStarted_) StartSound();
    ApplyVolume();
}

void LoopAudioCtrl::ApplyVolume() {
    if (audioSource_) audioSource_->volume = isMuted_ ? 0 : AudioController::Instance().effectVolume();
}

// ---- With a delay ----

void LoopAudioWaitCtrl::ScheduleSound() {
    if (waitForSeconds > 0)
        delayedStart_ = StartOnRoot(StartAfterWait(this));
    else
        StartSound();
}

Routine LoopAudioWaitCtrl::StartAfterWait(Ref<LoopAudioWaitCtrl> self) {
    co_await Seconds(self->waitForSeconds);
    if (self) self->StartSound();
}

void LoopAudioWaitCtrl::OnDisabled() {
    delayedStart_.Stop();
    LoopAudioCtrl::OnDisabled();
}

} // namespace game
