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
struct Instances::Sent {
    struct Place {
        Vector3 centre;
        float radius;
    };
    const Mesh* mesh = nullptr;
    uint32_t meshVersion = 0, version = 0;
    std::vector<Place> places;
    Bounds bounds;
    MeshBuffers buffers;
};

Instances::~Instances() = default;

const Instances::Sent& InstancedMeshRenderer::Upload() const {
    std::shared_ptr<Instances::Sent>& sent = instances->sent_;
    // Without a display, there is no buffer, but the bounds are valid.
    if (sent && sent->mesh == mesh.get() && sent->meshVersion == mesh->version &&
        sent->version == instances->version && (sent->buffers.buffer.Exists() || !Display::Current()))
        return *sent;
    sent = std::make_shared<Instances::Sent>();
    sent->mesh = mesh.get();
    sent->meshVersion = mesh->version;
    sent->version = instances->version;

    // Sorts the copies by their direction. They are placed around the point that they are seen from, so the
    // visible ones are neighbours in the buffer and need few draw calls.
    std::vector<const Matrix4*> order;
    for (const Matrix4& placement : instances->placements) order.push_back(&placement);
    std::ranges::stable_sort(order, [](const Matrix4* a, const Matrix4* b) {
        return std::atan2((*a)[3].x, (*a)[3].z) < std::atan2((*b)[3].x, (*b)[3].z);
    });

    Bounds meshBounds{mesh->boundsMin, mesh->boundsMax};
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    vertices.reserve(order.size() * mesh->positions.size());
    indices.reserve(order.size() * mesh->indices.size());
    for (const Matrix4* placement : order) {
        Bounds around = meshBounds.Under(*placement);
        if (sent->places.empty()) sent->bounds = around;
        sent->bounds.Add(around);
        sent->places.push_back({around.Centre(), glm::length(around.Size()) * 0.5f});
        auto first = static_cast<uint32_t>(vertices.size());
        glm::mat3 turn = glm::inverseTranspose(glm::mat3(*placement));
        float scale = glm::length(Vector3((*placement)[1]));
        for (size_t i = 0; i < mesh->positions.size(); ++i)
            vertices.emplace_back(Vector3(*placement * Vector4(mesh->positions[i], 1)),
                                  i < mesh->normals.size() ? Normalized(turn * mesh->normals[i]) : kUp,
                                  i < mesh->colors.size() ? mesh->colors[i] : Color(),
                                  i < mesh->uvs.size() ? mesh->uvs[i] : Vector2(0),
                                  MeshBuffers::Wind(*mesh, i, scale));
        for (uint32_t index : mesh->indices) indices.push_back(first + index);
    }
    sent->buffers.buffer.SetVertices(vertices.data(), vertices.size());
    sent->buffers.buffer.SetIndices(indices.data(), indices.size());
    return *sent;
}

Bounds InstancedMeshRenderer::WorldBounds() const {
    if (!mesh || !instances || instances->placements.empty())
        return {transform->Position(), transform->Position()};
    return Upload().bounds.Under(transform->LocalToWorld());
}

void InstancedMeshRenderer::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!mesh || !instances || !material || mesh->indices.empty()) return;
    const Instances::Sent& sent = Upload();
    const Matrix4& place = transform->LocalToWorld();
    float scale = glm::length(Vector3(place[0]));
    auto each = static_cast<uint32_t>(mesh->indices.size());

    const Sight& sight = list.sight;
    float nearest = 1e9f;
    seen_.clear();
    for (uint32_t i = 0; i < sent.places.size(); ++i) {
        Vector3 centre = Vector3(place * Vector4(sent.places[i].centre, 1));
        float radius = sent.places[i].radius * scale;
        if (!sight.Sees(centre, radius)) continue;
        float distance = glm::length(centre - sight.eye);
        if (!sight.ofSun &&
            (radius < sight.smallest * distance || (seenUpTo > 0 && distance > seenUpTo * sight.reach)))
            continue;
        nearest = std::min(nearest, distance);
        if (!seen_.empty() && seen_.back().first + seen_.back().second == i * each)
            seen_.back().second += each;
        else
            seen_.emplace_back(i * each, each);
    }
    for (auto [first, count] : seen_)
        list.Add(const_cast<MeshBuffers&>(sent.buffers).buffer, first, count, *material, place, nearest);
}

} // namespace engine
