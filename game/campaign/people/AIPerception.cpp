#include "game/campaign/people/AIPerception.h"

#include <algorithm>
#include <ranges>

#include "engine/frame/Time.h"

namespace game {

std::shared_ptr<SoundInfo> AIPerception::Add(const SoundInfo& sound) {
    auto newSound = std::make_shared<SoundInfo>(sound);
    newSound->isActive = true;
    newSound->startTime = Time::time;
    soundPool.push_back(newSound);
    auto timer = soundTimers_.emplace_back(Timer::Create(sound.soundLength));
    timer->OnComplete.Add([this, newSound, endedTimer = timer.get()] {
        newSound->isActive = false;
        std::erase(soundPool, newSound);
        std::erase_if(soundTimers_, [endedTimer](const auto& each) { return each.get() == endedTimer; });
    });
    timer->Start();
    return newSound;
}

std::shared_ptr<SoundInfo> AIPerception::LatestSoundAt(Vector3 listenerPosition) const {
    for (const auto& sound : soundPool | std::views::reverse)
        if (glm::distance(sound->from, listenerPosition) <= sound->soundRadius) return sound;
    return nullptr;
}

void AIPerception::ClearSound() {
    for (const auto& timer : std::exchange(soundTimers_, {})) timer->Dispose();
    for (const auto& sound : std::exchange(soundPool, {})) sound->isActive = false;
}

} // namespace game
