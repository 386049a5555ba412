// Turns the hunter's view to follow the animal. It follows ever more closely over time, and faster after a
// finger goes down.
#pragma once

#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class LockOn {
  public:
    bool IsLockAim = true;     // whether it may follow
    Ref<Transform> LockTarget; // what it follows; null until there is an animal

    // Chooses an animal and turns the view towards it, as far as this frame allows. With `isAnimalHit`,
    // looks at the wound instead. Returns whether it followed an animal.
    bool Step(bool isAnimalHit);
    void Hurry() { AngleSpeed *= 5; }
    void Slow() { AngleSpeed = 1; }

  private:
    bool FindTarget(bool isAnimalHit); // false if the view already points at the wound
    float AngleSpeed = 1;              // share of the remaining angle that it turns per second
    bool isAllDead = true;             // true until it has found a living animal
};

} // namespace game
