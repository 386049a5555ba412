// Sends an event when the device is turned from one landscape orientation to the other. The notch is on the
// other side then.
#pragma once

#include "engine/services/Screen.h"
#include "game/core/Singleton.h"

namespace game {

class ScreenOrientationListener : public Singleton<ScreenOrientationListener> {
  public:
    void CheckScreenOrientation(); // call it in each frame

  private:
    ScreenOrientation lastOrientation_ = ScreenOrientation::Unknown;
};

} // namespace game
