// The sounds that people can hear:
//
//     AIPerception::Instance().Add({.from = place, .soundRadius = 40, .soundLength = 2});
//     if (auto sound = AIPerception::Instance().LatestSoundAt(ears)) …
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "game/core/Common.h"
#include "game/core/Singleton.h"
#include "game/presentation/sound/AudioController.h"
#include "game/time/Timer.h"

namespace game {

class IAttackObject;

struct SoundInfo {
    std::string soundName; // of the clip
    AudioType soundType = AudioType::AI;
    Vector3 from{0};
    float soundRadius = 0, soundLength = 0; // metres, seconds
    Ref<IAttackObject> attacker;
    int soundLevel = 0;
    std::string soundParameter;
    float diffuseSpeed = 0;
    bool isActive = true;
    float currentRadius = 0;
    double startTime = 0; // the start, in game time
};

class AIPerception : public Singleton<AIPerception>, public Object {
  public:
    // Those that can be heard now. A sound is removed after `soundLength`, or when the battle ends.
    std::vector<std::shared_ptr<SoundInfo>> soundPool;

    std::shared_ptr<SoundInfo> Add(const SoundInfo& sound);
    // Returns the latest sound that reaches this position, or null.
    std::shared_ptr<SoundInfo> LatestSoundAt(Vector3 listenerPosition) const;
    void ClearSound();

  private:
    std::vector<std::shared_ptr<Timer>> soundTimers_; // one for each sound
};

} // namespace game
