#include "game/campaign/people/AIPerception.h"

#include <algorithm>
#include <ranges>

#include "engine/frame/Time.h"

namespace game {

std::shared_ptr<SoundInfo> AIPerception::Add(const SoundInfo& sound) {
    auto heard = std::make_shared<SoundInfo>(sound);
    heard->isActive = true;
    heard->begun = Time::time;
    soundPool.push_back(heard);
    auto timer = timers_.emplace_back(Timer::Create(sound.soundLength));
    timer->OnComplete.Add([this, heard, ends = timer.get()] {
        heard->isActive = false;
        std::erase(soundPool, heard);
        std::erase_if(timers_, [ends](const auto& each) { return each.get() == ends; });
    });
    timer->Start();
    return heard;
}

std::shared_ptr<SoundInfo> AIPerception::Heard(Vector3 at) const {
    for (const auto& sound : soundPool | std::views::reverse)
        if (glm::distance(sound->from, at) <= sound->soundRadius) return sound;
    return nullptr;
}

void AIPerception::ClearSound() {
    for (const auto& timer : std::exchange(timers_, {})) timer->Dispose();
    for (const auto& sound : std::exchange(soundPool, {})) sound->isActive = false;
}

} // namespace game
