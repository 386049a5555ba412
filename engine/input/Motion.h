// How the device is being turned: by the gyroscope of a phone or tablet, or by a script that stands for one.
#pragma once

#include "engine/base/Math.h"

namespace engine {

class Motion {
  public:
    static bool Available();
    static void Enable(bool on);              // it costs power: off until somebody asks
    static Vector3 Turn();                    // degrees a second round each axis; nothing while it is off
    static void Feed(Vector3 degreesASecond); // for scripts and tests, until the next call
};

} // namespace engine
