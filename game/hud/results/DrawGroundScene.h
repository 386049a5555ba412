// Turns the camera of the ground's scene on or off. The result panels cover the whole screen, so the scene
// needn't be drawn behind them.
#pragma once

#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

// Turn the camera on before a result panel fades out, or there is nothing to see behind the panel.
inline void DrawGroundScene(bool isVisible) {
    if (Ref<PlayerCameraCtrl> cameras = PlayerCameraCtrl::Instance()) cameras->ActiveCamera(isVisible);
}

} // namespace game
