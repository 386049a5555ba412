#include "game/duel/robot/TouchReplay.h"

#include <algorithm>

namespace game {

void TouchReplay::PressNow(AimInput& input) {
    if (nextSample_ > 0 || IsDone()) return;
    input.OnDragDown(scale * Vector2(shot_.Operate[0].at(1), shot_.Operate[0].at(2)), true);
    ++nextSample_;
}

void TouchReplay::Follow(double routeTime, AimInput& input, const std::function<void()>& beforeFire) {
    if (IsDone()) return;
    const auto& samples = shot_.Operate;
    auto isDue = [&](size_t sampleIndex) { return routeTime > samples[sampleIndex].at(0); };
    auto positionAt = [&](size_t sampleIndex) {
        return scale * Vector2(samples[sampleIndex].at(1), samples[sampleIndex].at(2));
    };
    if (nextSample_ == 0) {
        if (isDue(0)) input.OnDragDown(positionAt(nextSample_++), true);
        return;
    }
    const size_t lastSample = samples.size() - 1;
    while (nextSample_ < lastSample && isDue(nextSample_)) ++nextSample_;
    if (!isDue(nextSample_)) {
        const double timeBefore = samples[nextSample_ - 1].at(0), timeAfter = samples[nextSample_].at(0);
        const double fraction =
            timeAfter > timeBefore ? std::max(0.0, (routeTime - timeBefore) / (timeAfter - timeBefore)) : 1;
        return input.OnDragCb(
            glm::mix(positionAt(nextSample_ - 1), positionAt(nextSample_), static_cast<float>(fraction)),
            true);
    }
    if (shot_.IsShoot)
        beforeFire();
    else
        input.AICancleFire();
    input.OnDragUp(positionAt(lastSample), true);
    ++nextSample_;
}

} // namespace game
