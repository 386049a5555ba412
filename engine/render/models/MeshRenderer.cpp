#include "engine/render/models/MeshRenderer.h"

#include "engine/render/DrawList.h"

namespace engine {

REGISTER_COMPONENT(MeshRenderer)

Bounds MeshRenderer::WorldBounds() const {
    if (!mesh) return {transform->Position(), transform->Position()};
    return Bounds{mesh->boundsMin, mesh->boundsMax}.Under(transform->LocalToWorld());
}

void MeshRenderer::Draw(DrawList& list) {
    if (!mesh) return;
    const size_t firstItem = list.Size();
    list.Add(*this, *mesh, transform->LocalToWorld());
    if (lightMap >= 0 && !mesh->uvs.empty()) list.SetLightMap(firstItem, lightMap, lightMapPlace);
}

} // namespace engine
