// A convex mesh. Unlike other mesh colliders, it is solid inside for rigid bodies, and can be moved by one.
#pragma once

#include "engine/physics/Collider.h"

namespace engine {

class HullCollider : public MeshCollider {
  public:
    REFLECT(HullCollider, MeshCollider)

  protected:
    std::shared_ptr<btCollisionShape> MakeShape(bool moves, Vector3& middle) const override;
};

} // namespace engine
