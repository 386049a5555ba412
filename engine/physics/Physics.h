// Rays through the scene's colliders, gravity, and what touches what.
//
//     if (auto hit = Physics::Ray(muzzle, direction, 200, Layers::Mask({"Animal", "Ground"})))
//         Splash(hit->point, hit->normal);
//
// A ray sees every collider where it is now: one that moved, was switched off or got a new pose a line before
// counts as such. A collider that contains the ray's origin is not hit. Triggers are hit like others.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/physics/Collider.h"

namespace engine {

struct RayHit {
    Vector3 point{0}, normal{0}; // the normal looks towards the origin
    float distance = 0;
    Ref<Collider> collider;
};

class SkinnedMeshRenderer;

class Physics {
  public:
    static constexpr uint32_t kUsual = ~(1u << 2); // all layers but "Ignore Raycast"
    static constexpr float kFar = 1e9f;

    static std::optional<RayHit> Ray(Vector3 origin, Vector3 direction, float length = kFar,
                                     uint32_t layers = kUsual);
    static std::vector<RayHit> RayAll(Vector3 origin, Vector3 direction, float length = kFar,
                                      uint32_t layers = kUsual); // in no order, each collider once
    static std::optional<RayHit> Line(Vector3 from, Vector3 to, uint32_t layers = kUsual);

    static inline Vector3 gravity{0, -9.81f, 0};
};

// Fills `mesh` with the triangles of this moment's pose, as a mesh collider on the renderer's object needs
// them:
//
//     BakeSkinned(*body, *pose);
//     collider->SetMesh(pose);
//
// Cheap enough for each frame in which a bullet is near. Keep one mesh for each renderer and fill it again.
void BakeSkinned(const SkinnedMeshRenderer& renderer, Mesh& mesh);

} // namespace engine
