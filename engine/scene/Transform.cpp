#include "engine/scene/Transform.h"

#include <glm/gtc/matrix_inverse.hpp>

#include "engine/scene/SceneObject.h"

namespace engine {

void Transform::Moved() {
    if (stale_) return; // then everything below is stale, too
    stale_ = true;
    ++movements_;
    for (SceneObject* child : object->children_) child->transform->Moved();
}

const Matrix4& Transform::LocalToWorld() const {
    if (!stale_) return world_;
    if (driver_) driver_->Resolve();
    Matrix4 local = Placement(position_, rotation_, scale_);
    if (Transform* parent = Parent()) {
        world_ = parent->LocalToWorld() * local;
        worldRotation_ = parent->worldRotation_ * rotation_;
    } else {
        world_ = local;
        worldRotation_ = rotation_;
    }
    stale_ = false;
    ++version_;
    return world_;
}

Matrix4 Transform::WorldToLocal() const {
    return glm::affineInverse(LocalToWorld());
}

Vector3 Transform::Position() const {
    return Vector3(LocalToWorld()[3]);
}

void Transform::SetPosition(Vector3 world) {
    Transform* parent = Parent();
    SetLocalPosition(parent ? parent->InverseTransformPoint(world) : world);
}

Quaternion Transform::Rotation() const {
    LocalToWorld();
    return worldRotation_;
}

void Transform::SetRotation(Quaternion world) {
    Transform* parent = Parent();
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * Normalized(world) : world);
}

Vector3 Transform::LossyScale() const {
    glm::mat3 unturned = glm::mat3_cast(glm::inverse(Rotation())) * glm::mat3(LocalToWorld());
    return {unturned[0][0], unturned[1][1], unturned[2][2]};
}

Vector3 Transform::LocalPosition() const {
    if (driver_) driver_->Resolve();
    return position_;
}

void Transform::SetLocalPosition(Vector3 position) {
    position_ = position;
    if (driver_) driver_->OnLocalPositionWritten(position);
    Moved();
}

void Transform::DriveLocalPosition(Vector3 position) {
    if (position == position_) return;
    position_ = position;
    Moved();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    rotation_ = Normalized(rotation);
    Moved();
}

void Transform::SetLocalScale(Vector3 scale) {
    scale_ = scale;
    Moved();
}

Vector3 Transform::TransformPoint(Vector3 local) const {
    return Vector3(LocalToWorld() * Vector4(local, 1));
}
Vector3 Transform::InverseTransformPoint(Vector3 world) const {
    return Vector3(WorldToLocal() * Vector4(world, 1));
}

Transform* Transform::Parent() const {
    return object->parent_ ? object->parent_->transform : nullptr;
}

void Transform::SetParent(Ref<Transform> parent, bool keepWorld) {
    object->SetParent(parent ? parent->object : nullptr, keepWorld);
}

} // namespace engine
