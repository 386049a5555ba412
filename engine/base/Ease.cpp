#include "engine/base/Ease.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {
constexpr double kTurn = 2 * std::numbers::pi;
constexpr double kOvershoot = 1.70158; // overshoots by a tenth

// The "In" curve of each family. "Out" and "InOut" mirror it.
double In(int family, double t) {
    switch (family) {
    case 0: return 1 - std::cos(t * kTurn / 4);
    case 1: return t * t;
    case 2: return t * t * t;
    case 3: return t * t * t * t;
    case 4: return t * t * t * t * t;
    case 5: return std::pow(2, 10 * (t - 1));
    case 6: return 1 - std::sqrt(1 - t * t);
    case 7: return -std::pow(2, 10 * (t - 1)) * std::sin((t - 1 - 0.075) * kTurn / 0.3);
    case 8: return t * t * ((kOvershoot + 1) * t - kOvershoot);
    default: {
        // A bouncing ball in reverse: four arcs that begin and end on the floor.
        double fall = 1 - t, middle = 0, floor = 0;
        if (fall >= 2.5 / 2.75)
            middle = 2.625 / 2.75, floor = 0.984375;
        else if (fall >= 2 / 2.75)
            middle = 2.25 / 2.75, floor = 0.9375;
        else if (fall >= 1 / 2.75)
            middle = 1.5 / 2.75, floor = 0.75;
        return 1 - (7.5625 * (fall - middle) * (fall - middle) + floor);
    }
    }
}

// InOutBack and InOutElastic have their own formulas. If they mirrored their "In" curves, InOutBack would
// overshoot too little, and InOutElastic too much.
double InOutBack(double t) {
    constexpr double wide = kOvershoot * 1.525;
    t *= 2;
    if (t < 1) return t * t * ((wide + 1) * t - wide) / 2;
    t -= 2;
    return t * t * ((wide + 1) * t + wide) / 2 + 1;
}
double InOutElastic(double t) {
    t = 2 * t - 1;
    double swing = std::sin((t - 0.1125) * kTurn / 0.45);
    return t < 0 ? -0.5 * std::pow(2, 10 * t) * swing : 0.5 * std::pow(2, -10 * t) * swing + 1;
}
} // namespace

double Eased(Ease ease, double t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Linear) return t;
    if (ease == Ease::InOutBack) return InOutBack(t);
    if (ease == Ease::InOutElastic) return InOutElastic(t);
    int index = static_cast<int>(ease) - 1, family = index / 3;
    switch (index % 3) {
    case 0: return In(family, t);
    case 1: return 1 - In(family, 1 - t);
    default: return t < 0.5 ? In(family, 2 * t) / 2 : 1 - In(family, 2 - 2 * t) / 2;
    }
}

} // namespace engine
