// The results have a picture of their own: the valley needn't be drawn behind it.
#pragma once

#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

// Call it before a result fades, so that something is seen through it.
inline void DrawValley(bool isSeen) {
    if (Ref<PlayerCameraCtrl> eyes = PlayerCameraCtrl::Instance()) eyes->ActiveCamera(isSeen);
}

} // namespace game
