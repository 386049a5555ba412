// How quick and how steady a rival is who aims by himself. A package may say it in "Hunt/AIRobotData.json".
#pragma once

#include "engine/assets/DataObject.h"

namespace game {

// Each between a least and a greatest value: seconds, and zoom from 0, open, to 1, as close as the route
// allows.
class AIRobotData : public engine::DataObject {
  public:
    static AIRobotData Load(); // as below where no file says it

    // How soon his view keeps up with the animal: `SniperGunHunt::addSpeed`, from open to close.
    float MinSpeedAim = 0.1f, MaxSpeedAim = 0.3f;
    float MinDownSight = 0.8f, MaxDownSight = 2.5f; // until he lifts the rifle
    float MinAimValue1 = 0.3f, MaxAimValue1 = 0.6f, MinAimTime1 = 0.4f, MaxAimTime1 = 0.9f;
    float MinPauseTime1 = 0.2f, MaxPauseTime1 = 0.8f;
    float MinAimValue2 = 0.2f, MaxAimValue2 = 0.5f, MinAimTime2 = 0.3f, MaxAimTime2 = 0.7f;
    float MinPauseTime3 = 0.2f, MaxPauseTime3 = 0.6f, MinAimTime3 = 0.2f, MaxAimTime3 = 0.5f;
    float MinShoot = 2, MaxShoot = 5; // from lifting it to the shot

    REFLECT(AIRobotData, void, MinSpeedAim, MaxSpeedAim, MinDownSight, MaxDownSight, MinAimValue1,
            MaxAimValue1, MinAimTime1, MaxAimTime1, MinPauseTime1, MaxPauseTime1, MinAimValue2, MaxAimValue2,
            MinAimTime2, MaxAimTime2, MinPauseTime3, MaxPauseTime3, MinAimTime3, MaxAimTime3, MinShoot,
            MaxShoot)
};

} // namespace game
