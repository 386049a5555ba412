#include "engine/physics/Physics.h"
#include "engine/render/models/SkinnedMeshRenderer.h"

namespace engine {

void BakeSkinned(const SkinnedMeshRenderer& renderer, Mesh& mesh) {
    if (!renderer.mesh) {
        mesh.positions.clear();
        mesh.indices.clear();
    } else {
        renderer.Bake(mesh.positions);
        if (mesh.indices != renderer.mesh->indices) mesh.indices = renderer.mesh->indices;
    }
    mesh.Touch();
}

} // namespace engine
