#include "engine/base/Ease.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {
constexpr double kFullCircle = 2 * std::numbers::pi;
constexpr double kOvershoot = 1.70158; // overshoots by a tenth

// The "In" curve of each family. "Out" and "InOut" mirror it.
double EaseIn(int family, double t) {
    switch (family) {
    case 0: return 1 - std::cos(t * kFullCircle / 4);
    case 1: return t * t;
    case 2: return t * t * t;
    case 3: return t * t * t * t;
    case 4: return t * t * t * t * t;
    case 5: return std::pow(2, 10 * (t - 1));
    case 6: return 1 - std::sqrt(1 - t * t);
    case 7: return -std::pow(2, 10 * (t - 1)) * std::sin((t - 1 - 0.075) * kFullCircle / 0.3);
    case 8: return t * t * ((kOvershoot + 1) * t - kOvershoot);
    default: {
        // A bouncing ball in reverse: four arcs that begin and end on the floor.
        double reversedTime = 1 - t, peakTime = 0, peakValue = 0;
        if (reversedTime >= 2.5 / 2.75)
            peakTime = 2.625 / 2.75, peakValue = 0.984375;
        else if (reversedTime >= 2 / 2.75)
            peakTime = 2.25 / 2.75, peakValue = 0.9375;
        else if (reversedTime >= 1 / 2.75)
            peakTime = 1.5 / 2.75, peakValue = 0.75;
        return 1 - (7.5625 * (reversedTime - peakTime) * (reversedTime - peakTime) + peakValue);
    }
    }
}

// InOutBack and InOutElastic have their own formulas. If they mirrored their "In" curves, InOutBack would
// overshoot too little, and InOutElastic too much.
double InOutBack(double t) {
    constexpr double overshoot = kOvershoot * 1.525;
    t *= 2;
    if (t < 1) return t * t * ((overshoot + 1) * t - overshoot) / 2;
    t -= 2;
    return t * t * ((overshoot + 1) * t + overshoot) / 2 + 1;
}
double InOutElastic(double t) {
    t = 2 * t - 1;
    double wave = std::sin((t - 0.1125) * kFullCircle / 0.45);
    return t < 0 ? -0.5 * std::pow(2, 10 * t) * wave : 0.5 * std::pow(2, -10 * t) * wave + 1;
}
} // namespace

double Eased(Ease ease, double t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Linear) return t;
    if (ease == Ease::InOutBack) return InOutBack(t);
    if (ease == Ease::InOutElastic) return InOutElastic(t);
    int curveIndex = static_cast<int>(ease) - 1, family = curveIndex / 3;
    switch (curveIndex % 3) {
    case 0: return EaseIn(family, t);
    case 1: return 1 - EaseIn(family, 1 - t);
    default: return t < 0.5 ? EaseIn(family, 2 * t) / 2 : 1 - EaseIn(family, 2 - 2 * t) / 2;
    }
}

} // namespace engine
