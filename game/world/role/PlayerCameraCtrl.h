// The hunter's eyes: one camera for the world, one for the hands and the rifle before it.
//
//     PlayerCameraCtrl::Instance()->FovForwardHunt(0.1f, 12, false); // closes in on 12 degrees
#pragma once

#include "engine/base/Curve.h"
#include "game/core/SceneSingleton.h"
#include "game/world/role/BattleCamera.h"

namespace game {

class PlayerCameraCtrl : public SceneSingleton<PlayerCameraCtrl> { // none outside a battle
  public:
    Ref<PlayerCamera> playerCamera;
    Ref<EnvironCamera> environCamera;
    Curve fovForward{{0, 0}, {1, 1}}; // how a zoom gets to its end

    void FovForwardHunt(float seconds, float target, bool realTime) {
        environCamera->FovForwardHunt(seconds, target, realTime);
    }
    void Reset();
    void ExitGame();
    void ActiveCamera(bool active);

    REFLECT(PlayerCameraCtrl, Component, playerCamera, environCamera, fovForward)
};

} // namespace game
