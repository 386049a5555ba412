// Sounds by kind, each kind on a source of its own, for the few callers that want it so: rifles put on and
// made better, a finished purchase, steps, engines. Everything else goes through `AudioManager`.
//
// It also tells how loud effects are, for sources that stand in a scene (see `EffectevoCtrl`).
#pragma once

#include <map>

#include "engine/audio/SoundSource.h"
#include "engine/base/Event.h"
#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(AudioType, Effect, Music, Environmental, AI, CAR, Helicopter, Fire, Dog, Button)

// Named like their clips below "Audio/".
REFLECT_ENUM(AudioName, UI_EquipWeapon, UI_WeaponPartLevelUp, UI_PanelOpen, Successful_Purchase,
             Diamond_Spend, Diamond_Add, Page_slide, Play_move_1, Play_move_2, Play_move_3, Car_move)

class AudioController : public Singleton<AudioController> {
  public:
    void Init();

    // Each gives the clip's length in seconds, 0 when there is none.
    float PlayOneShot(AudioName name); // beside whatever sounds already
    float Play(AudioName name, AudioType type, bool loop = false);
    // Engines are counted: each one that was started is to be stopped, unless `immediately`.
    void Stop(AudioType type, bool immediately = false);

    void MuteAudio();                           // while an ad sounds
    void RevertAudio() { OnAudioSetChanged(); } // as the player has chosen

    float musicVolume() const { return musicVolume_; }
    float effectVolume() const { return effectVolume_; }
    engine::Event<> OnEffectVolumeChanged;

    Ref<SoundSource> GetAudioSourceByType(AudioType type);

  private:
    void OnAudioSetChanged();
    std::shared_ptr<SoundClip> Clip(AudioName name) const;

    std::map<AudioType, Ref<SoundSource>> sources_;
    float musicVolume_ = 1, effectVolume_ = 1;
    int engines_ = 0;
};

} // namespace game
