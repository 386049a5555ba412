#include "engine/render/Pace.h"

#include <algorithm>

namespace engine {

namespace {

// The steps of quality, from the finest to the coarsest.
constexpr std::array<Pace::Fineness, 5> kSteps{
    {{1, true}, {1, false}, {0.88f, false}, {0.77f, false}, {0.67f, false}}};
constexpr size_t kFramesPerMeasurement = 24;    // the result is the median of their times
constexpr double kMaxMilliseconds = 14.5;       // for drawing; the game needs the rest of a 60th of a second
constexpr double kComfortableMilliseconds = 12; // a finer step is tried if frames will probably take less
constexpr double kSmoothFactor = 1.7; // drawing with smooth edges takes at least this many times as long
constexpr int kMaxPatience = 64;

// Returns the factor by which drawing takes longer with the next finer step.
double SlowdownByFinerStep(int step) {
    return step == 1 ? 2.1 : 1.3;
}

} // namespace

Pace::Fineness Pace::FinenessOf(bool isSmooth) const {
    const View &view = views_[isSmooth], &otherView = views_[!isSmooth];
    // Until a view with smooth edges has been measured, estimates its time from the other views.
    if (isSmooth && !view.medianMilliseconds &&
        otherView.medianMilliseconds * kSmoothFactor > kMaxMilliseconds)
        return kSteps[1];
    return kSteps[static_cast<size_t>(view.qualityStep)];
}

void Pace::AddFrame(bool isSmooth, double milliseconds) {
    View& view = views_[isSmooth];
    if (!view.medianMilliseconds && !FinenessOf(isSmooth).hasSmoothEdges) view.qualityStep = 1;
    view.frameTimes.push_back(milliseconds);
    if (view.frameTimes.size() < kFramesPerMeasurement) return;
    const auto middle = view.frameTimes.begin() + kFramesPerMeasurement / 2;
    std::ranges::nth_element(view.frameTimes, middle);
    view.medianMilliseconds = *middle;
    view.frameTimes.clear();

    const int finestStep = isSmooth ? 0 : 1;
    if (view.medianMilliseconds > kMaxMilliseconds &&
        view.qualityStep + 1 < static_cast<int>(kSteps.size())) {
        ++view.qualityStep;
        // The finer step was too slow. Waits longer before the next attempt, because players would notice the
        // quality going up and down.
        if (view.wasLastChangeFiner) view.patience = std::min(view.patience * 4, kMaxPatience);
        view.wasLastChangeFiner = false;
        view.fastMeasurements = 0;
    } else if (view.qualityStep > finestStep &&
               view.medianMilliseconds * SlowdownByFinerStep(view.qualityStep) < kComfortableMilliseconds) {
        if (++view.fastMeasurements < view.patience) return;
        --view.qualityStep;
        view.wasLastChangeFiner = true;
        view.fastMeasurements = 0;
    } else {
        view.fastMeasurements = 0;
    }
}

} // namespace engine
