#include "game/presentation/sound/EffectevoCtrl.h"

#include "game/core/EventCenter.h"
#include "game/presentation/sound/AudioController.h"
#include "game/presentation/sound/SoundEvents.h"

namespace game {

REGISTER_COMPONENT(EffectevoCtrl)

void EffectevoCtrl::OnCreated() {
    AudioController::Instance().OnEffectVolumeChanged.Add(this, &EffectevoCtrl::ApplyVolume);
    EventCenter::GetEvent(ConstKey::Event_BGMuteAudio)->Register(this, &EffectevoCtrl::SetMuted);
    ApplyVolume();
}

void EffectevoCtrl::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_BGMuteAudio)->Unregister(this, &EffectevoCtrl::SetMuted);
}

void EffectevoCtrl::SetMuted(bool isMuted) {
    isMuted_ = isMuted;
    ApplyVolume();
}

void EffectevoCtrl::ApplyVolume() {
    if (Ref<SoundSource> source = Get<SoundSource>())
        source->volume = isMuted_ ? 0 : AudioController::Instance().effectVolume();
}

} // namespace game
