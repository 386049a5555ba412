// Plays the game's sounds by channel, layer and clip name. Players choose how loud each channel is.
#pragma once

#include <string>
#include <vector>

#include "engine/audio/SoundSource.h"
#include "engine/reflect/Type.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(EAudioChannel, Music, Voice, Effect)
REFLECT_ENUM(EAudioLayer, Default, Bomb, Gun, Environment, BGM, Battle_Effect, UI_Effect, MainBGM, Death)

class AudioManager : public Singleton<AudioManager> {
  public:
    AsyncProcess Init(AsyncProcess process);

    // None for an empty name or a missing clip. Sounds before `Init` are dropped.
    Ref<SoundSource> Play(EAudioChannel channel, EAudioLayer layer, const std::string& clip, bool loop = false, float speed = 1);
    void StopChannel(EAudioChannel channel);
    void StopLayer(EAudioLayer layer);
    void MuteChannel(EAudioChannel channel, bool mute);
    void OnPlayEnd(Ref<SoundSource> player); // stops it

  private:
    struct Player {
        Ref<SoundSource> source;
        EAudioChannel channel;
        EAudioLayer layer;
    };
    std::vector<Player> players_; // silent ones are taken again
    Ref<SceneObject> root_;
    bool muted_[3] = {};
};

} // namespace game
