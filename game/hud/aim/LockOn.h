// Keeps the hunter's view on the animal. The longer it follows, the closer it keeps up; and a finger that
// goes down makes it hurry.
#pragma once

#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class LockOn {
  public:
    bool IsLockAim = true;     // it may follow
    Ref<Transform> LockTarget; // what it follows; none until there is an animal

    // Looks for the animal and turns the view towards it, by as much as this frame allows. `onHit`: at once
    // to the wound instead. Whether there was something to follow.
    bool Step(bool onHit);
    void Hurry() { AngleSpeed *= 5; }
    void Slow() { AngleSpeed = 1; }

  private:
    bool FindTarget(bool onHit); // false: the view is where it belongs
    float AngleSpeed = 1;        // how much of the way it makes in a second
    bool isAllDead = true;       // until a living animal was seen
};

} // namespace game
