#include "engine/render/effects/Decal.h"

#include <cmath>

#include "engine/scene/World.h"

namespace engine {

Ref<SkinnedMeshRenderer> StickDecal(SkinnedMeshRenderer& target, const DecalBox& box,
                                    std::shared_ptr<Material> material) {
    if (!target.mesh) return nullptr;
    const Mesh& targetMesh = *target.mesh;
    // The mesh's vertices in the coordinates of the box: x and y from -1 to 1, z from 0 to 1.
    std::vector<Vector3> boxSpaceVertices;
    target.Bake(boxSpaceVertices);
    const Matrix4& localToWorld = target.transform->LocalToWorld();
    Quaternion toBoxRotation = glm::inverse(box.rotation);
    for (Vector3& vertex : boxSpaceVertices) {
        vertex = toBoxRotation * (Vector3(localToWorld * Vector4(vertex, 1)) - box.position);
        vertex = {vertex.x / box.size, vertex.y / box.size, vertex.z / box.depth};
    }
    auto isOutsideDecal = [&](const uint32_t* triangle) {
        const Vector3 *a = &boxSpaceVertices[triangle[0]], *b = &boxSpaceVertices[triangle[1]],
                      *c = &boxSpaceVertices[triangle[2]];
        for (int axis = 0; axis < 3; ++axis) {
            float min = axis == 2 ? 0.0f : -1.0f;
            if ((*a)[axis] < min && (*b)[axis] < min && (*c)[axis] < min) return true;
            if ((*a)[axis] > 1 && (*b)[axis] > 1 && (*c)[axis] > 1) return true;
        }
        if (box.facing <= -1) return false;
        Vector3 boxScale(box.size, box.size, box.depth);
        Vector3 normal = Normalized(glm::cross((*b - *a) * boxScale, (*c - *a) * boxScale));
        return -normal.z < box.facing;
    };

    // Copies only the triangles in the box. The corners aren't shared between them.
    auto decalMesh = std::make_shared<Mesh>();
    decalMesh->name = "decal";
    decalMesh->bindPoses = targetMesh.bindPoses;
    float pictureAngle = glm::radians(box.pictureTurn);
    for (size_t i = 0; i + 2 < targetMesh.indices.size(); i += 3) {
        if (isOutsideDecal(&targetMesh.indices[i])) continue;
        for (size_t k = i; k < i + 3; ++k) {
            uint32_t vertexIndex = targetMesh.indices[k];
            decalMesh->indices.push_back(static_cast<uint32_t>(decalMesh->positions.size()));
            decalMesh->positions.push_back(targetMesh.positions[vertexIndex]);
            decalMesh->normals.push_back(
                vertexIndex < targetMesh.normals.size() ? targetMesh.normals[vertexIndex] : kUp);
            if (!targetMesh.bones.empty()) decalMesh->bones.push_back(targetMesh.bones[vertexIndex]);
            Vector2 boxPoint = Vector2(boxSpaceVertices[vertexIndex]) * 0.5f;
            decalMesh->uvs.push_back(
                Vector2(boxPoint.x * std::cos(pictureAngle) - boxPoint.y * std::sin(pictureAngle),
                        boxPoint.x * std::sin(pictureAngle) + boxPoint.y * std::cos(pictureAngle)) +
                0.5f);
        }
    }
    if (decalMesh->indices.empty()) return nullptr;
    decalMesh->UpdateBounds();

    auto object = Create("decal", target.object);
    object->layer = target.object->layer;
    auto decal = object->Add<SkinnedMeshRenderer>();
    decal->mesh = decalMesh;
    decal->joints = target.joints;
    decal->throwsShadow = false;
    material->onSurface = true;
    decal->SetMaterial(std::move(material));
    return decal;
}

} // namespace engine
