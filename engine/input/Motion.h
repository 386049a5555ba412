// How fast the device is being rotated, according to the gyroscope of a phone or tablet, or to a script that
// simulates one.
#pragma once

#include "engine/base/Math.h"

namespace engine {

class Motion {
  public:
    static bool Available();
    static void Enable(bool isEnabled);         // off by default, because the sensor uses power
    static Vector3 RotationRate();              // degrees per second around each axis; 0 while disabled
    static void Feed(Vector3 degreesPerSecond); // simulates a rotation until the next call
};

} // namespace engine
