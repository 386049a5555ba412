// The 31 classic ease curves: how a movement gathers and loses speed.
#pragma once

#include "engine/reflect/Type.h"

namespace engine {

REFLECT_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
             InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo,
             InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack,
             InOutBack, InBounce, OutBounce, InOutBounce)

// From 0 at t = 0 to 1 at t = 1, both exactly; elastic and back leave that range on the way.
double Eased(Ease ease, double t);

} // namespace engine
