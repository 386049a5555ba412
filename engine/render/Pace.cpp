#include "engine/render/Pace.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::array<Pace::Fineness, 5> kSteps{
    {{1, true}, {1, false}, {0.88f, false}, {0.77f, false}, {0.67f, false}}};
constexpr size_t kFrames = 24; // are looked at together; the usual one counts
constexpr double kMost = 14.5; // milliseconds that leave the game its part of a sixtieth of a second
constexpr double kEasily = 12; // what a finer step may take as expected
constexpr double kScope = 1.7; // times as long as other views, at least, where edges are smooth
constexpr int kMostPatience = 64;

// How much longer the next finer step takes.
double Growth(int step) {
    return step == 1 ? 2.1 : 1.3;
}

} // namespace

Pace::Fineness Pace::Of(bool smooth) const {
    const View &view = views_[smooth], &other = views_[!smooth];
    // Before it is first seen, other views tell what it would take.
    if (smooth && !view.usual && other.usual * kScope > kMost) return kSteps[1];
    return kSteps[static_cast<size_t>(view.step)];
}

void Pace::Note(bool smooth, double milliseconds) {
    View& view = views_[smooth];
    if (!view.usual && !Of(smooth).hasSmoothEdges) view.step = 1;
    view.frames.push_back(milliseconds);
    if (view.frames.size() < kFrames) return;
    const auto middle = view.frames.begin() + kFrames / 2;
    std::ranges::nth_element(view.frames, middle);
    view.usual = *middle;
    view.frames.clear();

    const int finest = smooth ? 0 : 1;
    if (view.usual > kMost && view.step + 1 < static_cast<int>(kSteps.size())) {
        ++view.step;
        // What was tried in vain is tried ever more rarely: to and fro would be seen.
        if (view.hasRisen) view.patience = std::min(view.patience * 4, kMostPatience);
        view.hasRisen = false;
        view.calm = 0;
    } else if (view.step > finest && view.usual * Growth(view.step) < kEasily) {
        if (++view.calm < view.patience) return;
        --view.step;
        view.hasRisen = true;
        view.calm = 0;
    } else {
        view.calm = 0;
    }
}

} // namespace engine
