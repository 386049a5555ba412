// Tells whom the hunter has had before him for more than half a second (`OnRoleTargetChanged`).
#pragma once

#include "engine/physics/Collider.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class CentreRay : public engine::Object {
  public:
    CentreRay();

    Ref<IHitObject> target;                // none: a wall, or nothing
    std::optional<engine::RayHit> hitInfo; // of the last frame that met something

  private:
    void Look();
    float m_targetTime = 0; // seconds
    bool dispatchTargetChanged = false;
};

} // namespace game
