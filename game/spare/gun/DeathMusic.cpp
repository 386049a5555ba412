#include "game/spare/gun/DeathMusic.h"

#include "game/presentation/sound/AudioManager.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

static const char* DeathSoundOf(int preyId) {
    switch (preyId) {
    case 123: return "Death_Deer";
    case 127: return "Death_Beer";
    case 128: return "Death_Wolf";
    default: return nullptr;
    }
}

Routine WaitPlayDeathMusic(const HuntAITransform& animal) {
    const char* clipName = animal.HuntingPrey ? DeathSoundOf(animal.HuntingPrey->ID) : nullptr;
    co_await RealSeconds(0.5f);
    if (clipName) AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Death, clipName);
}

} // namespace game
