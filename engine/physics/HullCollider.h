// A mesh without hollows: things are inside it, too, not only at its surface, and it may move.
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
