#include "engine/animation/Animator.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"

namespace engine {

static float StepOf(const ClipPlayer& player) {
    return player.realTime ? Time::realDt : Time::dt;
}
static float StepOf(const TimelinePlayer&) {
    return Time::dt;
}

template <class T>
static void Advance(const std::vector<Ref<T>>& players) {
    for (const Ref<T>& player : std::vector<Ref<T>>(players)) // a copy: handlers may change the list
        if (player && player->ActiveAndEnabled())
            Guarded("the animation", player.Get(), [&] { player->Advance(StepOf(*player)); });
}

Animator::Animator(Runtime& runtime) {
    runtime.Each(Phase::Animation, [this] {
        Advance(clips_);
        Advance(timelines_);
    });
}

void Animator::Join(ClipPlayer& player) {
    clips_.emplace_back(&player);
}
void Animator::Leave(ClipPlayer& player) {
    std::erase(clips_, &player);
}
void Animator::Join(TimelinePlayer& player) {
    timelines_.emplace_back(&player);
}
void Animator::Leave(TimelinePlayer& player) {
    std::erase(timelines_, &player);
}

Animator& Animator::Current() {
    return Runtime::Current().Part<Animator>();
}

} // namespace engine
