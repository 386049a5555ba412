// The hunter's cameras: one for the world, and one for the hands and the rifle in front of it.
//
//     PlayerCameraCtrl::Instance()->FovForwardHunt(0.1f, 12, false); // zooms to 12 degrees
#pragma once

#include "engine/base/Curve.h"
#include "game/core/SceneSingleton.h"
#include "game/world/role/BattleCamera.h"

namespace game {

class PlayerCameraCtrl : public SceneSingleton<PlayerCameraCtrl> { // `Instance` is null outside a battle
  public:
    Ref<PlayerCamera> playerCamera;
    Ref<EnvironCamera> environCamera;
    Curve fovForward{{0, 0}, {1, 1}}; // easing of a zoom

    void FovForwardHunt(float seconds, float targetFov, bool realTime) {
        environCamera->FovForwardHunt(seconds, targetFov, realTime);
    }
    void Reset();
    void ExitGame();
    void ActiveCamera(bool isActive);

    REFLECT(PlayerCameraCtrl, Component, playerCamera, environCamera, fovForward)
};

} // namespace game
