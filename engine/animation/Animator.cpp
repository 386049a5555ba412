#include "engine/animation/Animator.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"

namespace engine {

static float FrameSecondsOf(const ClipPlayer& player) {
    return player.realTime ? Time::realDt : Time::dt;
}
static float FrameSecondsOf(const TimelinePlayer&) {
    return Time::dt;
}

template <class T>
static void AdvancePlayers(const std::vector<Ref<T>>& players) {
    for (const Ref<T>& player : std::vector<Ref<T>>(players)) // a copy: handlers may change the list
        if (player && player->ActiveAndEnabled())
            Guarded("the animation", player.Get(), [&] { player->Advance(FrameSecondsOf(*player)); });
}

Animator::Animator(Runtime& runtime) {
    runtime.Each(Phase::Animation, [this] {
        AdvancePlayers(clipPlayers_);
        AdvancePlayers(timelinePlayers_);
    });
}

void Animator::Join(ClipPlayer& player) {
    clipPlayers_.emplace_back(&player);
}
void Animator::Leave(ClipPlayer& player) {
    std::erase(clipPlayers_, &player);
}
void Animator::Join(TimelinePlayer& player) {
    timelinePlayers_.emplace_back(&player);
}
void Animator::Leave(TimelinePlayer& player) {
    std::erase(timelinePlayers_, &player);
}

Animator& Animator::Current() {
    return Runtime::Current().Part<Animator>();
}

} // namespace engine
