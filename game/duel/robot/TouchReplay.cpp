#include "game/duel/robot/TouchReplay.h"

namespace game {

void TouchReplay::LiftRifle(AimInput& input) {
    if (next_ > 0 || Done()) return;
    input.OnDragDown(scale * Vector2(shot_.Operate[0].at(1), shot_.Operate[0].at(2)), true);
    ++next_;
}

void TouchReplay::Follow(double time, AimInput& input, const std::function<void()>& arm) {
    const auto& samples = shot_.Operate;
    auto due = [&](size_t sample) { return sample < samples.size() && time > samples[sample].at(0); };
    if (!due(next_)) return;
    while (next_ > 0 && due(next_ + 1)) ++next_;

    const Vector2 at = scale * Vector2(samples[next_].at(1), samples[next_].at(2));
    if (next_ == 0) {
        input.OnDragDown(at, true);
    } else if (next_ + 1 < samples.size()) {
        input.OnDragCb(at, true);
    } else {
        if (shot_.IsShoot)
            arm();
        else
            input.AICancleFire();
        input.OnDragUp(at, true);
    }
    ++next_;
}

} // namespace game
