#include "engine/render/effects/Decal.h"

#include <cmath>

#include "engine/scene/World.h"

namespace engine {

Ref<SkinnedMeshRenderer> StickDecal(SkinnedMeshRenderer& on, const DecalBox& box,
                                    std::shared_ptr<Material> material) {
    if (!on.mesh) return nullptr;
    const Mesh& whole = *on.mesh;
    // The mesh's corners in the coordinates of the box: x and y from -1 to 1, z from 0 to 1.
    std::vector<Vector3> corners;
    on.Bake(corners);
    const Matrix4& place = on.transform->LocalToWorld();
    Quaternion back = glm::inverse(box.rotation);
    for (Vector3& corner : corners) {
        corner = back * (Vector3(place * Vector4(corner, 1)) - box.position);
        corner = {corner.x / box.size, corner.y / box.size, corner.z / box.depth};
    }
    auto beyond = [&](const uint32_t* triangle) {
        const Vector3 *a = &corners[triangle[0]], *b = &corners[triangle[1]], *c = &corners[triangle[2]];
        for (int axis = 0; axis < 3; ++axis) {
            float least = axis == 2 ? 0.0f : -1.0f;
            if ((*a)[axis] < least && (*b)[axis] < least && (*c)[axis] < least) return true;
            if ((*a)[axis] > 1 && (*b)[axis] > 1 && (*c)[axis] > 1) return true;
        }
        if (box.facing <= -1) return false;
        Vector3 scale(box.size, box.size, box.depth);
        Vector3 out = Normalized(glm::cross((*b - *a) * scale, (*c - *a) * scale));
        return -out.z < box.facing;
    };

    // Copies only the triangles in the box. The corners aren't shared between them.
    auto mark = std::make_shared<Mesh>();
    mark->name = "decal";
    mark->bindPoses = whole.bindPoses;
    float turn = glm::radians(box.pictureTurn);
    for (size_t i = 0; i + 2 < whole.indices.size(); i += 3) {
        if (beyond(&whole.indices[i])) continue;
        for (size_t k = i; k < i + 3; ++k) {
            uint32_t from = whole.indices[k];
            mark->indices.push_back(static_cast<uint32_t>(mark->positions.size()));
            mark->positions.push_back(whole.positions[from]);
            mark->normals.push_back(from < whole.normals.size() ? whole.normals[from] : kUp);
            if (!whole.bones.empty()) mark->bones.push_back(whole.bones[from]);
            Vector2 at = Vector2(corners[from]) * 0.5f;
            mark->uvs.push_back(Vector2(at.x * std::cos(turn) - at.y * std::sin(turn),
                                        at.x * std::sin(turn) + at.y * std::cos(turn)) +
                                0.5f);
        }
    }
    if (mark->indices.empty()) return nullptr;
    mark->UpdateBounds();

    auto object = Create("decal", on.object);
    object->layer = on.object->layer;
    auto decal = object->Add<SkinnedMeshRenderer>();
    decal->mesh = mark;
    decal->joints = on.joints;
    decal->throwsShadow = false;
    material->onSurface = true;
    decal->SetMaterial(std::move(material));
    return decal;
}

} // namespace engine
