// What a level and the tables say about a person, converted to numbers and positions. The namespace `Older`
// contains the level format from before `LevelInfo`; events of props still use its structs.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "game/spare/data/AIModelID.h"
#include "game/spare/world/PropsEvent.h"
#include "game/world/animals/AIInfo.h"

namespace game {

namespace Older {
struct GameTaskAIInfo;
}

class HumanInfo {
  public:
    HumanInfo() = default;
    explicit HumanInfo(const AIInfo& aiInfo); // values from a missing table row stay 0
    void Reset();                             // marks all `attackPoints` as unused

    // ---- From BotProperty ----
    float walkSpeed = 0, runSpeed = 0, damage = 0, shotSpeed = 0, hp = 0, k1 = 0, r1 = 0, r2 = 0,
          reloadTime = 0, damageReduction = 0, explosionDamage = 0, explosionRange = 0, turnSpeed = 0;
    int fixedFireCount = 0;
    std::string weaponPrefabName;

    // ---- From AIData ----
    float scareTime = 0, checkTime = 0, warnTime = 0, seekEnemyTime = 0, aimmingMinTime = 0,
          aimmingMaxTime = 0, shootingMinTime = 0, shootingMaxTime = 0, crouchTime = 0, explorationSpeed = 0,
          vigilanceTime = 0, shootingTime = 0, viewRange = 0, viewDistance = 0, fieldOfViewAngle = 0;

    // ---- From the level entry ----
    float killTime = 0, callHelpTime = 0, stopDistance = 0;
    Vector3 createPoint{0}, createRotation{0}, throwTargetPoint{0};
    using Points = std::vector<AIPointInfo>;
    Points patrolPoints, attackPoints, hidePoints, retreatPoints;
    int ordinaryModelID = 0;
    AIModelID modelID{}; // unused

    // ---- While the battle runs ----
    bool isInVehicle = false, isDriverGod = false, isPassengerGod = false;
    std::string unloadPoint;                      // where the person gets out of a vehicle, as a matrix
    std::vector<Older::PropsEvent> registerEvent; // reactions to events of props

    static Points GetPointList(const Texts& pointTexts);
    static std::string GetType(AISubType type); // the full name of the type's class
    static float GetDamage() { return 0; }
    static std::vector<Vector3> GetAllCreatePoint(const Older::GameTaskAIInfo& aiInfo);
};

} // namespace game
