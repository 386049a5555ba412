// Position, rotation and scale of a scene object, relative to its parent and in the world.
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class RectTransform;

// Computes an object's local position, as `RectTransform` does for UI nodes.
class PlacementDriver {
  public:
    virtual ~PlacementDriver() = default;
    // Called before the position is read. Brings it up to date with `Transform::DriveLocalPosition`.
    virtual void Resolve() = 0;
    // Called after other code has set the local position.
    virtual void OnLocalPositionWritten(Vector3 position) = 0;
    virtual RectTransform* AsRectangle() { return nullptr; }
};

class Transform final : public Component {
  public:
    Vector3 Position() const;
    void SetPosition(Vector3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    Vector3 EulerAngles() const { return ToEuler(Rotation()); }
    void SetEulerAngles(Vector3 degrees) { SetRotation(FromEuler(degrees)); }
    Vector3 LossyScale() const; // in the world, without the skew that rotated parents may add

    Vector3 LocalPosition() const;
    void SetLocalPosition(Vector3 position);
    Quaternion LocalRotation() const { return rotation_; }
    void SetLocalRotation(Quaternion rotation);
    Vector3 LocalEulerAngles() const { return ToEuler(rotation_); }
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(FromEuler(degrees)); }
    Vector3 LocalScale() const { return scale_; }
    void SetLocalScale(Vector3 scale);

    Vector3 Forward() const { return Rotation() * kForward; }
    Vector3 Right() const { return Rotation() * kRight; }
    Vector3 Up() const { return Rotation() * kUp; }
    void SetForward(Vector3 direction) { SetRotation(LookRotation(direction)); }
    void LookAt(Vector3 point, Vector3 up = kUp) { SetRotation(LookRotation(point - Position(), up)); }

    const Matrix4& LocalToWorld() const;
    Matrix4 WorldToLocal() const;
    Vector3 TransformPoint(Vector3 localPoint) const;
    Vector3 InverseTransformPoint(Vector3 worldPoint) const;
    Vector3 TransformDirection(Vector3 localDirection) const { return Rotation() * localDirection; }
    Vector3 InverseTransformDirection(Vector3 worldDirection) const {
        return glm::inverse(Rotation()) * worldDirection;
    }

    Transform* Parent() const;
    // `keepWorldPlacement` keeps the placement in the world; otherwise the local placement stays the same.
    void SetParent(Ref<Transform> parent, bool keepWorldPlacement = true);

    // Rises whenever the placement in the world may have changed. Values computed from the placement stay
    // valid until then.
    uint32_t Version() const {
        LocalToWorld();
        return version_;
    }

    // Rises whenever any transform moves, so that code that watches many transforms needn't check each.
    static uint32_t Movements() { return movementCount_; }

    void SetDriver(PlacementDriver* driver) { placementDriver_ = driver; }
    PlacementDriver* Driver() const { return placementDriver_; }
    // Call it when something has changed that the driver reads.
    void Invalidate() { MarkMatrixStale(); }
    void DriveLocalPosition(Vector3 position);

  private:
    friend class SceneObject;
    friend class World;
    void MarkMatrixStale(); // together with everything below

    Vector3 position_{0};
    Quaternion rotation_ = kIdentity;
    Vector3 scale_{1};
    PlacementDriver* placementDriver_ = nullptr;
    mutable Matrix4 localToWorld_{1};
    mutable Quaternion worldRotation_ = kIdentity;
    mutable bool isMatrixStale_ = true;
    mutable uint32_t version_ = 0;
    static inline uint32_t movementCount_ = 0;
};

} // namespace engine
