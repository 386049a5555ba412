#include "engine/render/models/Skinning.h"

#include <algorithm>
#include <cstring>

namespace engine {

namespace {
// Four numbers, for SIMD instructions.
using Quad = float __attribute__((vector_size(16)));
struct Columns {
    Quad x, y, z, w;
};
static_assert(sizeof(Columns) == sizeof(Matrix4));

Columns BlendedJointMatrix(const Columns* jointMatrices, const Mesh::Bones& vertexBones) {
    Columns blendedMatrix = jointMatrices[vertexBones.joint[0]];
    if (vertexBones.weight[0] >= 0.9999f)
        return blendedMatrix; // most vertices of an animal follow a single joint
    blendedMatrix.x *= vertexBones.weight[0], blendedMatrix.y *= vertexBones.weight[0],
        blendedMatrix.z *= vertexBones.weight[0], blendedMatrix.w *= vertexBones.weight[0];
    for (int i = 1; i < 4; ++i) {
        float weight = vertexBones.weight[i];
        if (weight <= 0) continue;
        const Columns& jointMatrix = jointMatrices[vertexBones.joint[i]];
        blendedMatrix.x += jointMatrix.x * weight, blendedMatrix.y += jointMatrix.y * weight,
            blendedMatrix.z += jointMatrix.z * weight, blendedMatrix.w += jointMatrix.w * weight;
    }
    return blendedMatrix;
}

Vector3 ToVector(Quad quad) {
    return {quad[0], quad[1], quad[2]};
}
} // namespace

void Skin(const Mesh& mesh, const std::vector<Matrix4>& pose, std::vector<Vector3>& positions,
          std::vector<Vector3>* normals) {
    size_t vertexCount = mesh.positions.size();
    if (normals && mesh.normals.size() != vertexCount) normals->clear(), normals = nullptr;
    if (mesh.bones.size() != vertexCount || pose.empty()) {
        positions = mesh.positions;
        if (normals) *normals = mesh.normals;
        return;
    }
    positions.resize(vertexCount);
    if (normals) normals->resize(vertexCount);
    const auto* jointMatrices = reinterpret_cast<const Columns*>(pose.data());
    for (size_t i = 0; i < vertexCount; ++i) {
        Columns vertexMatrix = BlendedJointMatrix(jointMatrices, mesh.bones[i]);
        Vector3 position = mesh.positions[i];
        positions[i] = ToVector(vertexMatrix.x * position.x + vertexMatrix.y * position.y +
                                vertexMatrix.z * position.z + vertexMatrix.w);
        if (!normals) continue;
        Vector3 normal = mesh.normals[i];
        (*normals)[i] = Normalized(
            ToVector(vertexMatrix.x * normal.x + vertexMatrix.y * normal.y + vertexMatrix.z * normal.z));
    }
}

} // namespace engine
