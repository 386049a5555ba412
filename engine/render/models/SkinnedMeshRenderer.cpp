#include "engine/render/models/SkinnedMeshRenderer.h"

#include <algorithm>

#include "engine/render/DrawList.h"
#include "engine/render/models/Skinning.h"

namespace engine {

REGISTER_COMPONENT(SkinnedMeshRenderer)

const std::vector<Matrix4>& SkinnedMeshRenderer::Pose() const {
    size_t jointCount = mesh ? mesh->bindPoses.size() : 0;
    jointMatrices_.resize(jointCount);
    for (size_t i = 0; i < jointCount; ++i) {
        // If a joint has been destroyed, its vertices follow the object.
        const Transform* joint = i < joints.size() ? joints[i].Get() : nullptr;
        jointMatrices_[i] = joint ? joint->LocalToWorld() * mesh->bindPoses[i] : transform->LocalToWorld();
    }
    return jointMatrices_;
}

void SkinnedMeshRenderer::Bake(std::vector<Vector3>& positions, std::vector<Vector3>* normals) const {
    if (!mesh) {
        positions.clear();
        if (normals) normals->clear();
        return;
    }
    std::vector<Matrix4> pose = Pose();
    Matrix4 worldToLocal = transform->WorldToLocal();
    for (Matrix4& jointMatrix : pose) jointMatrix = worldToLocal * jointMatrix;
    Skin(*mesh, pose, positions, normals);
}

void SkinnedMeshRenderer::MeasureJointSpheres() const {
    measuredMesh_ = mesh.get();
    jointSpheres_.assign(mesh->bindPoses.size(), {});
    std::vector<Bounds> jointBounds(jointSpheres_.size());
    for (size_t i = 0; i < mesh->bones.size(); ++i)
        for (int k = 0; k < 4; ++k) {
            size_t joint = mesh->bones[i].joint[k];
            if (mesh->bones[i].weight[k] < 0.05f || joint >= jointSpheres_.size()) continue;
            Vector3 pointInJointSpace = Vector3(mesh->bindPoses[joint] * Vector4(mesh->positions[i], 1));
            if (jointSpheres_[joint].radius < 0) jointBounds[joint] = {pointInJointSpace, pointInJointSpace};
            jointBounds[joint].Add(pointInJointSpace);
            jointSpheres_[joint].radius = 0;
        }
    for (size_t i = 0; i < jointSpheres_.size(); ++i)
        if (jointSpheres_[i].radius >= 0)
            jointSpheres_[i] = {jointBounds[i].Centre(), glm::length(jointBounds[i].Size()) * 0.5f};
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
    Bounds bounds{transform->Position(), transform->Position()};
    if (!mesh) return bounds;
    if (measuredMesh_ != mesh.get()) MeasureJointSpheres();
    bool isFirstSphere = true;
    for (size_t i = 0; i < jointSpheres_.size() && i < joints.size(); ++i) {
        const Transform* joint = joints[i].Get();
        if (!joint || jointSpheres_[i].radius < 0) continue;
        const Matrix4& jointToWorld = joint->LocalToWorld();
        Vector3 centre = Vector3(jointToWorld * Vector4(jointSpheres_[i].centre, 1));
        float scale = std::max({glm::length(Vector3(jointToWorld[0])), glm::length(Vector3(jointToWorld[1])),
                                glm::length(Vector3(jointToWorld[2]))});
        Vector3 radius(jointSpheres_[i].radius * scale);
        Bounds jointBounds{centre - radius, centre + radius};
        if (isFirstSphere)
            bounds = jointBounds;
        else
            bounds.Add(jointBounds);
        isFirstSphere = false;
    }
    return bounds;
}

void SkinnedMeshRenderer::Draw(DrawList& list) {
    if (mesh) list.Add(*this, *mesh, transform->LocalToWorld(), mesh->bones.empty() ? nullptr : &Pose());
}

} // namespace engine
