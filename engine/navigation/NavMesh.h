// Where one can walk, and the way there:
//
//     auto land = NavMesh::Build({-60, -5, -60}, {60, 20, 60}, Layers::Mask({"Ground"}));
//     for (Vector3 corner : land->Way(here, there)) …
//
// Made of the colliders as they stand at that moment: a few dozen milliseconds for a hundred metres, so
// behind a loading screen. Walkers step 0.4 metres high, climb 45 degrees, and keep 0.4 metres off the walls.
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
    // Of the colliders on these layers inside the box; triggers and what has a rigid body are no obstacles.
    // None when nobody could stand anywhere there.
    static std::shared_ptr<NavMesh> Build(Vector3 min, Vector3 max, uint32_t layers);
    ~NavMesh();

    std::optional<Vector3> Nearest(Vector3 point, float within = 2) const;
    std::vector<Vector3> Way(Vector3 from, Vector3 to) const; // its corners; none: nobody gets there

  private:
    NavMesh() = default;
    std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> mesh_{nullptr, nullptr};
    std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> query_{nullptr, nullptr};
};

} // namespace engine
