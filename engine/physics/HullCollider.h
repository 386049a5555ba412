// A convex mesh. For rigid bodies, it is solid inside, while other mesh colliders are hollow. It also keeps
// its shape on a moving body, where the others become boxes.
#pragma once

#include "engine/physics/Collider.h"

namespace engine {

class HullCollider : public MeshCollider {
  public:
    REFLECT(HullCollider, MeshCollider)

  protected:
    std::shared_ptr<btCollisionShape> MakeShape(bool mustBeConvex, Vector3& shapeCentre) const override;
};

} // namespace engine
