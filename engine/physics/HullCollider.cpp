#include "engine/physics/HullCollider.h"

#include <BulletCollision/CollisionShapes/btConvexHullShape.h>

#include "engine/physics/Bullet.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER_COMPONENT(HullCollider)

std::shared_ptr<btCollisionShape> HullCollider::MakeShape(bool, Vector3& shapeCentre) const {
    if (!mesh || mesh->positions.empty()) return nullptr;
    shapeCentre = Vector3(0);
    auto hull = std::make_shared<btConvexHullShape>();
    for (Vector3 point : mesh->positions) hull->addPoint(Bt(point), false);
    hull->setLocalScaling(Bt(transform->LossyScale()));
    return hull;
}

} // namespace engine
