#include "engine/render/Pace.h"

#include <algorithm>

namespace engine {

namespace {

// The steps of quality, from the finest to the coarsest.
constexpr std::array<Pace::Fineness, 5> kQualitySteps{
    {{1, true}, {1, false}, {0.88f, false}, {0.77f, false}, {0.67f, false}}};
constexpr size_t kFramesPerMeasurement = 24;     // the result is the median of their times
constexpr double kMaxDrawingMilliseconds = 14.5; // the game needs the rest of a 60th of a second
constexpr double kComfortableMilliseconds = 12;  // a finer step is tried if frames will probably take less
constexpr double kSmoothEdgesSlowdown = 1.7;     // smooth edges multiply the time by at least this
constexpr int kMaxRequiredMeasurements = 64;

// Returns the factor by which drawing takes longer with the next finer step.
double SlowdownByFinerStep(int currentStep) {
    return currentStep == 1 ? 2.1 : 1.3;
}

} // namespace

Pace::Fineness Pace::FinenessOf(bool wantsSmoothEdges) const {
    const View &view = viewQualities_[wantsSmoothEdges], &otherView = viewQualities_[!wantsSmoothEdges];
    // Until a view with smooth edges has been measured, estimates its time from the other views.
    if (wantsSmoothEdges && !view.medianMilliseconds &&
        otherView.medianMilliseconds * kSmoothEdgesSlowdown > kMaxDrawingMilliseconds)
        return kQualitySteps[1];
    return kQualitySteps[static_cast<size_t>(view.qualityStep)];
}

void Pace::AddFrame(bool wantsSmoothEdges, double milliseconds) {
    View& view = viewQualities_[wantsSmoothEdges];
    if (!view.medianMilliseconds && !FinenessOf(wantsSmoothEdges).hasSmoothEdges) view.qualityStep = 1;
    view.frameMilliseconds.push_back(milliseconds);
    if (view.frameMilliseconds.size() < kFramesPerMeasurement) return;
    const auto medianTime = view.frameMilliseconds.begin() + kFramesPerMeasurement / 2;
    std::ranges::nth_element(view.frameMilliseconds, medianTime);
    view.medianMilliseconds = *medianTime;
    view.frameMilliseconds.clear();

    const int finestStep = wantsSmoothEdges ? 0 : 1;
    if (view.medianMilliseconds > kMaxDrawingMilliseconds &&
        view.qualityStep + 1 < static_cast<int>(kQualitySteps.size())) {
        ++view.qualityStep;
        // The finer step was too slow. Waits longer before the next attempt, because players would notice the
        // quality going up and down.
        if (view.wasLastChangeFiner)
            view.requiredFastMeasurements =
                std::min(view.requiredFastMeasurements * 4, kMaxRequiredMeasurements);
        view.wasLastChangeFiner = false;
        view.fastMeasurements = 0;
    } else if (view.qualityStep > finestStep &&
               view.medianMilliseconds * SlowdownByFinerStep(view.qualityStep) < kComfortableMilliseconds) {
        if (++view.fastMeasurements < view.requiredFastMeasurements) return;
        --view.qualityStep;
        view.wasLastChangeFiner = true;
        view.fastMeasurements = 0;
    } else {
        view.fastMeasurements = 0;
    }
}

} // namespace engine
