// Aims and fires for a rival without a recorded turn: zooms in step by step, waits for a clear view, and aims
// as close to the heart as the rival's level allows.
//
// Not used in a player's hunt, where the rival only replays recorded turns.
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
    explicit RobotAim(const HuntingAiLevel& aiLevel, const AIRobotData& aimSettings = AIRobotData::Load())
        : aiLevel_(aiLevel), aimSettings_(aimSettings) {}
    ~RobotAim() { ShootComplate(); }

    void StartShot(Ref<AIBase> animal); // fires once with the rifle in the hunter's hands
    void ShootComplate();               // stops aiming at the end of the turn
    bool IsAiming() const { return aimRoutine_.Running(); }

    static int calcRings(const HuntingAiLevel& aiLevel); // a random ring, 1 to 10, by the level's weights
    // Returns a point on the animal where a shot scores about that ring, or null if the model has none.
    static Ref<Transform> GetAimPoint(const HuntAITransform& animal, int ring);

  private:
    static Routine AimAndFire(Ref<AIBase> animal, int ring, AIRobotData aimSettings);

    const HuntingAiLevel aiLevel_;
    const AIRobotData aimSettings_;
    RoutineHandle aimRoutine_;
};

} // namespace game
