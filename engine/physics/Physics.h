// Ray casts against the scene's colliders, and gravity.
//
//     if (auto hit = Physics::Ray(muzzle, direction, 200, Layers::Mask({"Animal", "Ground"})))
//         Splash(hit->point, hit->normal);
//
// A ray sees the current state of all colliders, even if one was moved, disabled or got a new mesh just
// before the call. It doesn't hit colliders that contain its origin. It does hit triggers.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/physics/Collider.h"

namespace engine {

struct RayHit {
    Vector3 point{0}, normal{0}; // the normal points towards the ray's origin
    float distance = 0;
    Ref<Collider> collider;
};

class SkinnedMeshRenderer;

class Physics {
  public:
    static constexpr uint32_t kDefaultLayers = ~(1u << 2); // all layers but "Ignore Raycast"
    static constexpr float kMaxDistance = 1e9f;

    static std::optional<RayHit> Ray(Vector3 origin, Vector3 direction, float length = kMaxDistance,
                                     uint32_t layers = kDefaultLayers);
    static std::vector<RayHit> RayAll(Vector3 origin, Vector3 direction, float length = kMaxDistance,
                                      uint32_t layers = kDefaultLayers); // unsorted, each collider once
    static std::optional<RayHit> Line(Vector3 from, Vector3 to, uint32_t layers = kDefaultLayers);

    static inline Vector3 gravity{0, -9.81f, 0};
};

// Fills `mesh` with the triangles of the current pose, for a mesh collider on the renderer's object:
//
//     BakeSkinned(*body, *pose);
//     collider->SetMesh(pose);
//
// Fast enough to call it in each frame while a bullet is near. Reuse one mesh per renderer.
void BakeSkinned(const SkinnedMeshRenderer& renderer, Mesh& mesh);

} // namespace engine
