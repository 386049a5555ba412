#include "engine/render/Pace.h"

#include <algorithm>

namespace engine {

namespace {

// The steps of quality, from the finest to the coarsest.
constexpr std::array<Pace::Fineness, 5> kSteps{
    {{1, true}, {1, false}, {0.88f, false}, {0.77f, false}, {0.67f, false}}};
constexpr size_t kFrames = 24;      // in a measurement; its result is the median of their times
constexpr double kBudget = 14.5;    // milliseconds for drawing; the game needs the rest of a 60th of a second
constexpr double kComfortable = 12; // milliseconds; a finer step is tried if frames will probably take less
constexpr double kSmoothFactor = 1.7; // drawing with smooth edges takes at least this many times as long
constexpr int kMostPatience = 64;

// Returns the factor by which drawing takes longer with the next finer step.
double Growth(int step) {
    return step == 1 ? 2.1 : 1.3;
}

} // namespace

Pace::Fineness Pace::Of(bool smooth) const {
    const View &view = views_[smooth], &other = views_[!smooth];
    // Until a view with smooth edges has been measured, estimates its time from the other views.
    if (smooth && !view.median && other.median * kSmoothFactor > kBudget) return kSteps[1];
    return kSteps[static_cast<size_t>(view.step)];
}

void Pace::AddFrame(bool smooth, double milliseconds) {
    View& view = views_[smooth];
    if (!view.median && !Of(smooth).hasSmoothEdges) view.step = 1;
    view.frames.push_back(milliseconds);
    if (view.frames.size() < kFrames) return;
    const auto middle = view.frames.begin() + kFrames / 2;
    std::ranges::nth_element(view.frames, middle);
    view.median = *middle;
    view.frames.clear();

    const int finest = smooth ? 0 : 1;
    if (view.median > kBudget && view.step + 1 < static_cast<int>(kSteps.size())) {
        ++view.step;
        // The finer step was too slow. Waits longer before the next attempt, because players would notice the
        // quality going up and down.
        if (view.hasRisen) view.patience = std::min(view.patience * 4, kMostPatience);
        view.hasRisen = false;
        view.calm = 0;
    } else if (view.step > finest && view.median * Growth(view.step) < kComfortable) {
        if (++view.calm < view.patience) return;
        --view.step;
        view.hasRisen = true;
        view.calm = 0;
    } else {
        view.calm = 0;
    }
}

} // namespace engine
