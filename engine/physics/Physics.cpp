#include "engine/physics/Physics.h"

#include "engine/physics/PhysicsWorld.h"

namespace engine {

std::optional<RayHit> Physics::Ray(Vector3 origin, Vector3 direction, float length, uint32_t layers) {
    return PhysicsWorld::Current().Cast(origin, Normalized(direction), length, layers, nullptr);
}

std::vector<RayHit> Physics::RayAll(Vector3 origin, Vector3 direction, float length, uint32_t layers) {
    std::vector<RayHit> hits;
    PhysicsWorld::Current().Cast(origin, Normalized(direction), length, layers, &hits);
    return hits;
}

std::optional<RayHit> Physics::Line(Vector3 from, Vector3 to, uint32_t layers) {
    return Ray(from, to - from, glm::length(to - from), layers);
}

} // namespace engine
