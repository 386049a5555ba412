#include "game/duel/robot/TouchReplay.h"

#include <algorithm>

namespace game {

void TouchReplay::PressNow(AimInput& input) {
    if (nextSampleIndex_ > 0 || IsDone()) return;
    input.OnDragDown(scale * Vector2(shot_.Operate[0].at(1), shot_.Operate[0].at(2)), true);
    ++nextSampleIndex_;
}

void TouchReplay::Follow(double routeTime, AimInput& input, const std::function<void()>& beforeFire) {
    if (IsDone()) return;
    const auto& samples = shot_.Operate;
    auto isDue = [&](size_t sampleIndex) { return routeTime > samples[sampleIndex].at(0); };
    auto positionAt = [&](size_t sampleIndex) {
        return scale * Vector2(samples[sampleIndex].at(1), samples[sampleIndex].at(2));
    };
    if (nextSampleIndex_ == 0) {
        if (isDue(0)) input.OnDragDown(positionAt(nextSampleIndex_++), true);
        return;
    }
    const size_t lastSampleIndex = samples.size() - 1;
    while (nextSampleIndex_ < lastSampleIndex && isDue(nextSampleIndex_)) ++nextSampleIndex_;
    if (!isDue(nextSampleIndex_)) {
        const double timeBefore = samples[nextSampleIndex_ - 1].at(0),
                     timeAfter = samples[nextSampleIndex_].at(0);
        const double fraction =
            timeAfter > timeBefore ? std::max(0.0, (routeTime - timeBefore) / (timeAfter - timeBefore)) : 1;
        return input.OnDragCb(glm::mix(positionAt(nextSampleIndex_ - 1), positionAt(nextSampleIndex_),
                                       static_cast<float>(fraction)),
                              true);
    }
    if (shot_.IsShoot)
        beforeFire();
    else
        input.AICancleFire();
    input.OnDragUp(positionAt(lastSampleIndex), true);
    ++nextSampleIndex_;
}

} // namespace game
