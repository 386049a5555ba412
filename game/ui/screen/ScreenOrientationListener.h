// Tells when the device is turned from one landscape to the other: the display's cut-out then changes sides.
#pragma once

#include "engine/services/Screen.h"
#include "game/core/Singleton.h"

namespace game {

class ScreenOrientationListener : public Singleton<ScreenOrientationListener> {
  public:
    void CheckScreenOrientation(); // each frame

  private:
    ScreenOrientation last_ = ScreenOrientation::Unknown;
};

} // namespace game
