// Plays the game's sounds by channel, layer and clip name. Silent yet.
#pragma once

#include <string>

#include "engine/reflect/Type.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(EAudioChannel, Music, Voice, Effect)
REFLECT_ENUM(EAudioLayer, Default, Bomb, Gun, Environment, BGM, Battle_Effect, UI_Effect, MainBGM, Death)

class AudioManager : public Singleton<AudioManager> {
  public:
    AsyncProcess Init(AsyncProcess process) {
        process.SetComplete();
        return process;
    }
    void Play(EAudioChannel, EAudioLayer, const std::string&, bool = false) {}
    void StopChannel(EAudioChannel) {}
    void MuteChannel(EAudioChannel, bool) {}
};

} // namespace game
