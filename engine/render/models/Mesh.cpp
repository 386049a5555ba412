#include "engine/render/models/Mesh.h"

namespace engine {

void Mesh::UpdateBounds() {
    boundsMin = boundsMax = positions.empty() ? Vector3(0) : positions[0];
    for (Vector3 point : positions) {
        boundsMin = glm::min(boundsMin, point);
        boundsMax = glm::max(boundsMax, point);
    }
}

} // namespace engine
