// Speed and precision of a rival that aims without a recording. A package can change them in
// "Hunt/AIRobotData.json".
#pragma once

#include "engine/assets/DataObject.h"
#include "game/core/Common.h"

namespace game {

// Most values are picked at random between a minimum and a maximum. Times are in seconds. A zoom of 0 gives
// the widest view that the animal's route allows, 1 the closest.
class AIRobotData : public DataObject {
  public:
    static AIRobotData Load(); // the defaults below if there is no file

    // The value of `SniperGunHunt::addSpeed` at zoom 0 and at zoom 1. With a higher one, the view catches up
    // with the animal sooner.
    float MinSpeedAim = 0.1f, MaxSpeedAim = 0.3f;
    float MinDownSight = 0.8f, MaxDownSight = 2.5f; // until the rival raises the rifle
    // The rival zooms in two or three steps. `AimValue1` is the zoom of the first, `AimValue2` what the
    // second adds; the third goes to zoom 1. `AimTime` is a step's duration, `PauseTime` the pause between
    // two steps.
    float MinAimValue1 = 0.3f, MaxAimValue1 = 0.6f, MinAimTime1 = 0.4f, MaxAimTime1 = 0.9f;
    float MinPauseTime1 = 0.2f, MaxPauseTime1 = 0.8f;
    float MinAimValue2 = 0.2f, MaxAimValue2 = 0.5f, MinAimTime2 = 0.3f, MaxAimTime2 = 0.7f;
    float MinPauseTime3 = 0.2f, MaxPauseTime3 = 0.6f, MinAimTime3 = 0.2f, MaxAimTime3 = 0.5f;
    float MinShoot = 2, MaxShoot = 5; // from the first clear view to the shot

    REFLECT(AIRobotData, void, MinSpeedAim, MaxSpeedAim, MinDownSight, MaxDownSight, MinAimValue1,
            MaxAimValue1, MinAimTime1, MaxAimTime1, MinPauseTime1, MaxPauseTime1, MinAimValue2, MaxAimValue2,
            MinAimTime2, MaxAimTime2, MinPauseTime3, MaxPauseTime3, MinAimTime3, MaxAimTime3, MinShoot,
            MaxShoot)
};

} // namespace game
