// How a rival aims who plays no recorded turn: he closes in on the animal step by step, waits for a clear
// view, and comes as near to the heart as his level lets him.
//
// The robot of a player's hunt always repeats what somebody played.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/scene/Transform.h"
#include "game/core/Common.h"
#include "game/data/config/WorldTables.h"
#include "game/duel/robot/AIRobotData.h"

namespace game {

class AIBase;
class HuntAITransform;

class RobotAim {
  public:
    explicit RobotAim(const HuntingAiLevel& level, const AIRobotData& data = AIRobotData::Load())
        : level_(level), data_(data) {}
    ~RobotAim() { ShootComplate(); }

    void StartShot(Ref<AIBase> animal); // one shot, with the rifle that the hunter holds
    void ShootComplate();               // the turn is over
    bool IsAiming() const { return aiming_.Running(); }

    static int calcRings(const HuntingAiLevel& level); // 1 to 10
    // Where a shot is worth about that ring; none on a model that has no such places.
    static Ref<Transform> GetAimPoint(const HuntAITransform& animal, int ring);

  private:
    static Routine Aim(Ref<AIBase> animal, int ring, AIRobotData data);

    const HuntingAiLevel level_;
    const AIRobotData data_;
    RoutineHandle aiming_;
};

} // namespace game
