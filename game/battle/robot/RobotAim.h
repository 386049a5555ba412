// How a rival aims who plays no recorded turn: he closes in on the animal step by step, waits for a clear
// view, and comes as near to the heart as his level lets him.
//
// The robot of a player's hunt always repeats what somebody played.
#pragma once

#include "engine/frame/Routine.h"
#include "game/core/Common.h"
#include "game/data/config/WorldTables.h"

namespace game {

class AIBase;

// Each between a least and a greatest value: seconds, and zoom from 0, open, to 1, as close as the route
// allows.
struct AIRobotData {
    float MinDownSight = 0.8f, MaxDownSight = 2.5f; // until he lifts the rifle
    float MinAimValue1 = 0.3f, MaxAimValue1 = 0.6f, MinAimTime1 = 0.4f, MaxAimTime1 = 0.9f;
    float MinPauseTime1 = 0.2f, MaxPauseTime1 = 0.8f;
    float MinAimValue2 = 0.2f, MaxAimValue2 = 0.5f, MinAimTime2 = 0.3f, MaxAimTime2 = 0.7f;
    float MinPauseTime3 = 0.2f, MaxPauseTime3 = 0.6f, MinAimTime3 = 0.2f, MaxAimTime3 = 0.5f;
    float MinShoot = 2, MaxShoot = 5; // from lifting it to the shot
};

class RobotAim {
  public:
    explicit RobotAim(const HuntingAiLevel& level, const AIRobotData& data = {})
        : level_(level), data_(data) {}
    ~RobotAim() { ShootComplate(); }

    void StartShot(Ref<AIBase> animal); // one shot, with the rifle that the hunter holds
    void ShootComplate();               // the turn is over
    bool IsAiming() const { return aiming_.Running(); }

    static int calcRings(const HuntingAiLevel& level); // 1 to 10

  private:
    static Routine Aim(Ref<AIBase> animal, int ring, AIRobotData data);

    const HuntingAiLevel level_;
    const AIRobotData data_;
    RoutineHandle aiming_;
};

} // namespace game
