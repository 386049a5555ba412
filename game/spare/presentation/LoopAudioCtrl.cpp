#include "game/spare/presentation/LoopAudioCtrl.h"

#include "engine/scene/World.h"
#include "game/core/EventCenter.h"
#include "game/presentation/sound/SoundEvents.h"

namespace game {

REGISTER_COMPONENT(LoopAudioCtrl)
REGISTER_COMPONENT(LoopAudioWaitCtrl)

void LoopAudioCtrl::OnEnabled() {
    AudioController::Instance().OnEffectVolumeChanged.Add(this, &LoopAudioCtrl::Apply);
    EventCenter::GetEvent(ConstKey::Event_BGMuteAudio)->Register(this, &LoopAudioCtrl::Mute);
    Begin();
}

void LoopAudioCtrl::OnDisabled() {
    AudioController::Instance().OnEffectVolumeChanged.Remove(this, &LoopAudioCtrl::Apply);
    EventCenter::GetEvent(ConstKey::Event_BGMuteAudio)->Unregister(this, &LoopAudioCtrl::Mute);
    if (audioSource_) audioSource_->Stop();
    isStarted_ = isMuted_ = false;
}

void LoopAudioCtrl::OnDestroyed() {
    if (audioSource_) Destroy(audioSource_->object);
}

void LoopAudioCtrl::Start() {
    isStarted_ = true;
    if (audioSource_)
        audioSource_->Play();
    else
        audioSource_ = AudioController::Instance().PlayReturnAudiosource(audioName, true);
    Apply();
}

void LoopAudioCtrl::SetLoop(bool value) {
    if (audioSource_) audioSource_->loop = value;
}

void LoopAudioCtrl::Mute(bool mute) {
    isMuted_ = mute;
    if (!mute && isStarted_) Start();
    Apply();
}

void LoopAudioCtrl::Apply() {
    if (audioSource_) audioSource_->volume = isMuted_ ? 0 : AudioController::Instance().effectVolume();
}

// ---- With a delay ----

void LoopAudioWaitCtrl::Begin() {
    if (waitForSeconds > 0)
        waiting_ = StartOnRoot(Wait(this));
    else
        Start();
}

Routine LoopAudioWaitCtrl::Wait(Ref<LoopAudioWaitCtrl> self) {
    co_await Seconds(self->waitForSeconds);
    if (self) self->Start();
}

void LoopAudioWaitCtrl::OnDisabled() {
    waiting_.Stop();
    LoopAudioCtrl::OnDisabled();
}

} // namespace game
