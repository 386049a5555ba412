// A navigation mesh: the area on which characters can walk, and the paths across it:
//
//     auto land = NavMesh::Build({-60, -5, -60}, {60, 20, 60}, Layers::Mask({"Ground"}));
//     for (Vector3 corner : land->Way(here, there)) …
//
// It is built from the colliders at their current places. That takes a few dozen milliseconds for a hundred
// metres, so do it behind a loading screen. Characters can climb steps of 0.4 metres and slopes of 45
// degrees, and keep 0.4 metres away from walls.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Math.h"

class dtNavMesh;
class dtNavMeshQuery;

namespace engine {

class NavMesh {
  public:
    // Uses the colliders on these layers that are in the box, except triggers and objects with a `Rigidbody`.
    // Returns null if there is nowhere to stand.
    static std::shared_ptr<NavMesh> Build(Vector3 min, Vector3 max, uint32_t layers);
    ~NavMesh();

    // Returns the nearest point of the mesh, or nothing if it is more than `maxDistance` metres away.
    std::optional<Vector3> Nearest(Vector3 point, float maxDistance = 2) const;
    // Returns the corners of the path, or nothing if there is none.
    std::vector<Vector3> Way(Vector3 from, Vector3 to) const;

  private:
    NavMesh() = default;
    std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> mesh_{nullptr, nullptr};
    std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> query_{nullptr, nullptr};
};

} // namespace engine
