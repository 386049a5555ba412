// The 31 common easing curves, which describe how a movement speeds up and slows down.
#pragma once

#include "engine/reflect/Type.h"

namespace engine {

REFLECT_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
             InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo,
             InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack,
             InOutBack, InBounce, OutBounce, InOutBounce)

// Returns exactly 0 at t = 0 and 1 at t = 1. In between, elastic and back curves leave that range.
double Eased(Ease ease, double t);

} // namespace engine
