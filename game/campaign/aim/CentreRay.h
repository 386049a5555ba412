// Raises `OnRoleTargetChanged` when the hunter has looked at the same target for more than half a second.
#pragma once

#include "engine/physics/Collider.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class CentreRay : public Object {
  public:
    CentreRay();

    Ref<IHitObject> target;        // null for a wall; keeps its value while the ray hits nothing
    std::optional<RayHit> hitInfo; // of the last frame in which the ray hit anything

  private:
    void UpdateTarget();
    float m_targetTime = 0; // seconds since the target changed, including those in which the ray hit nothing
    bool dispatchTargetChanged = false; // the event has been raised for this target
};

} // namespace game
