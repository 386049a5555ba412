#include "engine/render/models/InstancedMeshRenderer.h"

#include <algorithm>
#include <cmath>

#include <glm/gtc/matrix_inverse.hpp>

#include "engine/render/Display.h"
#include "engine/render/DrawList.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

REGISTER_COMPONENT(InstancedMeshRenderer)

// One buffer with all copies of the mesh, each already at its place. It takes a few hundred kilobytes, but
// hundreds of trees need only one draw call.
struct Instances::CombinedMesh {
    struct Sphere {
        Vector3 centre;
        float radius;
    };
    const Mesh* mesh = nullptr;
    uint32_t meshVersion = 0, instancesVersion = 0;
    std::vector<Sphere> spheres;
    Bounds bounds;
    MeshBuffers buffers;
};

Instances::~Instances() = default;

const Instances::CombinedMesh& InstancedMeshRenderer::CurrentCombinedMesh() const {
    std::shared_ptr<Instances::CombinedMesh>& combinedMesh = instances->combinedMesh_;
    // Without a display, there is no buffer, but the bounds are valid.
    if (combinedMesh && combinedMesh->mesh == mesh.get() && combinedMesh->meshVersion == mesh->version &&
        combinedMesh->instancesVersion == instances->version &&
        (combinedMesh->buffers.buffer.Exists() || !Display::Current()))
        return *combinedMesh;
    combinedMesh = std::make_shared<Instances::CombinedMesh>();
    combinedMesh->mesh = mesh.get();
    combinedMesh->meshVersion = mesh->version;
    combinedMesh->instancesVersion = instances->version;

    // Sorts the copies by their direction. They are placed around the point that they are seen from, so the
    // visible ones are neighbours in the buffer and need few draw calls.
    std::vector<const Matrix4*> sortedPlacements;
    for (const Matrix4& placement : instances->placements) sortedPlacements.push_back(&placement);
    std::ranges::stable_sort(sortedPlacements, [](const Matrix4* a, const Matrix4* b) {
        return std::atan2((*a)[3].x, (*a)[3].z) < std::atan2((*b)[3].x, (*b)[3].z);
    });

    Bounds meshBounds{mesh->boundsMin, mesh->boundsMax};
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    vertices.reserve(sortedPlacements.size() * mesh->positions.size());
    indices.reserve(sortedPlacements.size() * mesh->indices.size());
    for (const Matrix4* placement : sortedPlacements) {
        Bounds copyBounds = meshBounds.Under(*placement);
        if (combinedMesh->spheres.empty()) combinedMesh->bounds = copyBounds;
        combinedMesh->bounds.Add(copyBounds);
        combinedMesh->spheres.push_back({copyBounds.Centre(), glm::length(copyBounds.Size()) * 0.5f});
        auto firstVertex = static_cast<uint32_t>(vertices.size());
        glm::mat3 normalMatrix = glm::inverseTranspose(glm::mat3(*placement));
        float copyScale = glm::length(Vector3((*placement)[1]));
        for (size_t i = 0; i < mesh->positions.size(); ++i)
            vertices.emplace_back(
                Vector3(*placement * Vector4(mesh->positions[i], 1)),
                i < mesh->normals.size() ? Normalized(normalMatrix * mesh->normals[i]) : kUp,
                i < mesh->colors.size() ? mesh->colors[i] : Color(),
                i < mesh->uvs.size() ? mesh->uvs[i] : Vector2(0), MeshBuffers::Wind(*mesh, i, copyScale));
        for (uint32_t index : mesh->indices) indices.push_back(firstVertex + index);
    }
    combinedMesh->buffers.buffer.SetVertices(vertices.data(), vertices.size());
    combinedMesh->buffers.buffer.SetIndices(indices.data(), indices.size());
    return *combinedMesh;
}

Bounds InstancedMeshRenderer::WorldBounds() const {
    if (!mesh || !instances || instances->placements.empty())
        return {transform->Position(), transform->Position()};
    return CurrentCombinedMesh().bounds.Under(transform->LocalToWorld());
}

void InstancedMeshRenderer::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!mesh || !instances || !material || mesh->indices.empty()) return;
    const Instances::CombinedMesh& combinedMesh = CurrentCombinedMesh();
    const Matrix4& localToWorld = transform->LocalToWorld();
    float rendererScale = glm::length(Vector3(localToWorld[0]));
    auto indicesPerCopy = static_cast<uint32_t>(mesh->indices.size());

    const Sight& sight = list.sight;
    float nearestDistance = 1e9f;
    visibleIndexRanges_.clear();
    for (uint32_t i = 0; i < combinedMesh.spheres.size(); ++i) {
        Vector3 copyCentre = Vector3(localToWorld * Vector4(combinedMesh.spheres[i].centre, 1));
        float copyRadius = combinedMesh.spheres[i].radius * rendererScale;
        if (!sight.Sees(copyCentre, copyRadius)) continue;
        float distance = glm::length(copyCentre - sight.eye);
        if (!sight.ofSun && (copyRadius < sight.minRadius * distance ||
                             (seenUpTo > 0 && distance > seenUpTo * sight.rangeFactor)))
            continue;
        nearestDistance = std::min(nearestDistance, distance);
        if (!visibleIndexRanges_.empty() &&
            visibleIndexRanges_.back().first + visibleIndexRanges_.back().second == i * indicesPerCopy)
            visibleIndexRanges_.back().second += indicesPerCopy;
        else
            visibleIndexRanges_.emplace_back(i * indicesPerCopy, indicesPerCopy);
    }
    for (auto [first, count] : visibleIndexRanges_)
        list.Add(const_cast<MeshBuffers&>(combinedMesh.buffers).buffer, first, count, *material, localToWorld,
                 nearestDistance);
}

} // namespace engine
