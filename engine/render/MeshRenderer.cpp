#include "engine/render/MeshRenderer.h"

#include "engine/render/DrawList.h"

namespace engine {

REGISTER_COMPONENT(MeshRenderer)

Bounds MeshRenderer::WorldBounds() const {
    if (!mesh) return {transform->Position(), transform->Position()};
    return Bounds{mesh->boundsMin, mesh->boundsMax}.Under(transform->LocalToWorld());
}

void MeshRenderer::Draw(DrawList& list) {
    if (mesh) list.Add(*this, *mesh, transform->LocalToWorld());
}

} // namespace engine
