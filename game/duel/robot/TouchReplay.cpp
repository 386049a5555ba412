#include "game/duel/robot/TouchReplay.h"

#include <algorithm>

namespace game {

void TouchReplay::PressNow(AimInput& input) {
    if (next_ > 0 || Done()) return;
    input.OnDragDown(scale * Vector2(shot_.Operate[0].at(1), shot_.Operate[0].at(2)), true);
    ++next_;
}

void TouchReplay::Follow(double time, AimInput& input, const std::function<void()>& arm) {
    if (Done()) return;
    const auto& samples = shot_.Operate;
    auto due = [&](size_t sample) { return time > samples[sample].at(0); };
    auto place = [&](size_t sample) { return scale * Vector2(samples[sample].at(1), samples[sample].at(2)); };
    if (next_ == 0) {
        if (due(0)) input.OnDragDown(place(next_++), true);
        return;
    }
    const size_t last = samples.size() - 1;
    while (next_ < last && due(next_)) ++next_;
    if (!due(next_)) {
        const double before = samples[next_ - 1].at(0), after = samples[next_].at(0);
        const double share = after > before ? std::max(0.0, (time - before) / (after - before)) : 1;
        return input.OnDragCb(glm::mix(place(next_ - 1), place(next_), static_cast<float>(share)), true);
    }
    if (shot_.IsShoot)
        arm();
    else
        input.AICancleFire();
    input.OnDragUp(place(last), true);
    ++next_;
}

} // namespace game
