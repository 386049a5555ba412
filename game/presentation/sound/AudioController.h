// Sounds by kind, for the older callers.
#pragma once

#include "game/core/Singleton.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

REFLECT_ENUM(AudioName, UI_EquipWeapon, UI_WeaponPartLevelUp)

class AudioController : public Singleton<AudioController> {
  public:
    void Init() {}
    void PlayOneShot(AudioName name) {
        AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, ToText(name));
    }
};

} // namespace game
