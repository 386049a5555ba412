#include "engine/scene/Transform.h"

#include <glm/gtc/matrix_inverse.hpp>

#include "engine/scene/SceneObject.h"

namespace engine {

void Transform::MarkMatrixStale() {
    if (isMatrixStale_) return; // then everything below is stale, too
    isMatrixStale_ = true;
    ++movementCount_;
    for (SceneObject* child : object->children_) child->transform->MarkMatrixStale();
}

const Matrix4& Transform::LocalToWorld() const {
    if (!isMatrixStale_) return localToWorld_;
    if (placementDriver_) placementDriver_->Resolve();
    Matrix4 localToParent = Placement(position_, rotation_, scale_);
    if (Transform* parent = Parent()) {
        localToWorld_ = parent->LocalToWorld() * localToParent;
        worldRotation_ = parent->worldRotation_ * rotation_;
    } else {
        localToWorld_ = localToParent;
        worldRotation_ = rotation_;
    }
    isMatrixStale_ = false;
    ++version_;
    return localToWorld_;
}

Matrix4 Transform::WorldToLocal() const {
    return glm::affineInverse(LocalToWorld());
}

Vector3 Transform::Position() const {
    return Vector3(LocalToWorld()[3]);
}

void Transform::SetPosition(Vector3 position) {
    Transform* parent = Parent();
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

Quaternion Transform::Rotation() const {
    LocalToWorld();
    return worldRotation_;
}

void Transform::SetRotation(Quaternion rotation) {
    Transform* parent = Parent();
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * Normalized(rotation) : rotation);
}

Vector3 Transform::LossyScale() const {
    glm::mat3 scaleMatrix = glm::mat3_cast(glm::inverse(Rotation())) * glm::mat3(LocalToWorld());
    return {scaleMatrix[0][0], scaleMatrix[1][1], scaleMatrix[2][2]};
}

Vector3 Transform::LocalPosition() const {
    if (placementDriver_) placementDriver_->Resolve();
    return position_;
}

void Transform::SetLocalPosition(Vector3 position) {
    position_ = position;
    if (placementDriver_) placementDriver_->OnLocalPositionWritten(position);
    MarkMatrixStale();
}

void Transform::DriveLocalPosition(Vector3 position) {
    if (position == position_) return;
    position_ = position;
    MarkMatrixStale();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    rotation_ = Normalized(rotation);
    MarkMatrixStale();
}

void Transform::SetLocalScale(Vector3 scale) {
    scale_ = scale;
    MarkMatrixStale();
}

Vector3 Transform::TransformPoint(Vector3 localPoint) const {
    return Vector3(LocalToWorld() * Vector4(localPoint, 1));
}
Vector3 Transform::InverseTransformPoint(Vector3 worldPoint) const {
    return Vector3(WorldToLocal() * Vector4(worldPoint, 1));
}

Transform* Transform::Parent() const {
    return object->parent_ ? object->parent_->transform : nullptr;
}

void Transform::SetParent(Ref<Transform> parent, bool keepWorldPlacement) {
    object->SetParent(parent ? parent->object : nullptr, keepWorldPlacement);
}

} // namespace engine
