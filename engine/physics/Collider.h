// Shapes that rays and rigid bodies can hit. They follow the position, rotation and scale of their object.
#pragma once

#include <memory>

#include "engine/render/models/Mesh.h"
#include "engine/scene/Component.h"

class btCollisionShape;
struct btDbvtNode;

namespace engine {

class MeshTree;
struct ColliderSolid;

class Collider : public Component {
  public:
    // A trigger doesn't stop bodies. It calls `OnTriggerEnter` and `OnTriggerExit` on the components of both
    // objects, if at least one of the two has a rigid body.
    bool trigger = false;

    void Touch() { hasChanged_ = true; } // call it after changing the shape's fields at runtime

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Collider, Component, trigger)

  protected:
    friend class PhysicsWorld;
    friend class Bodies;
    // Where the line from `from` to `from + ray` enters the shape. A line that starts inside doesn't hit it.
    struct Intersection {
        float fraction = 0; // of `ray`
        Vector3 normal{0};  // of any length
    };
    virtual bool Intersect(Vector3 from, Vector3 ray, Intersection& intersection) const = 0;
    virtual void UpdateBounds() = 0; // also updates the shape in world space
    // Returns the shape for rigid bodies, in metres. Sets `shapeCentre` to its centre in the object's space.
    // Shapes that a body moves must be convex.
    virtual std::shared_ptr<btCollisionShape> MakeShape(bool mustBeConvex, Vector3& shapeCentre) const = 0;

    Vector3 worldMin_{0}, worldMax_{0};

  private:
    bool hasChanged_ = true;
    uint32_t transformVersion_ = 0; // at the last `UpdateBounds`
    uint32_t shapeVersion_ = 0;     // counts the changes of the shape itself
    btDbvtNode* treeLeaf_ = nullptr;
    std::shared_ptr<ColliderSolid> physicsSolid_; // its shape and object in the physics library
};

class BoxCollider : public Collider {
  public:
    Vector3 center{0}, size{1};
    REFLECT(BoxCollider, Collider, center, size)

  protected:
    bool Intersect(Vector3 from, Vector3 ray, Intersection& intersection) const override;
    void UpdateBounds() override;
    std::shared_ptr<btCollisionShape> MakeShape(bool mustBeConvex, Vector3& shapeCentre) const override;

  private:
    Matrix4 worldToLocal_{1};
};

class SphereCollider : public Collider {
  public:
    Vector3 center{0};
    float radius = 0.5f;
    REFLECT(SphereCollider, Collider, center, radius)

  protected:
    bool Intersect(Vector3 from, Vector3 ray, Intersection& intersection) const override;
    void UpdateBounds() override;
    std::shared_ptr<btCollisionShape> MakeShape(bool mustBeConvex, Vector3& shapeCentre) const override;

  private:
    Vector3 worldCentre_{0};
    float scaledRadius_ = 0;
};

class CapsuleCollider : public Collider {
  public:
    Vector3 center{0};
    float radius = 0.5f, height = 2; // the height includes the round ends
    int axis = 1;                    // 0 x, 1 y, 2 z
    REFLECT(CapsuleCollider, Collider, center, radius, height, axis)

  protected:
    bool Intersect(Vector3 from, Vector3 ray, Intersection& intersection) const override;
    void UpdateBounds() override;
    std::shared_ptr<btCollisionShape> MakeShape(bool mustBeConvex, Vector3& shapeCentre) const override;

  private:
    Vector3 lowerEnd_{0}, upperEnd_{0}; // centres of the round ends
    float scaledRadius_ = 0;
};

class MeshCollider : public Collider {
  public:
    // Hit from both sides. Changes to the mesh, such as those by `BakeSkinned`, are noticed by its version.
    std::shared_ptr<Mesh> mesh;
    void SetMesh(std::shared_ptr<Mesh> newMesh) { mesh = std::move(newMesh); }
    REFLECT(MeshCollider, Collider, mesh)

  protected:
    bool Intersect(Vector3 from, Vector3 ray, Intersection& intersection) const override;
    void UpdateBounds() override;
    std::shared_ptr<btCollisionShape> MakeShape(bool mustBeConvex, Vector3& shapeCentre) const override;

  private:
    friend class PhysicsWorld;
    bool IsOutdated() const;
    Matrix4 worldToLocal_{1};
    uint32_t meshVersion_ = 0; // at the last `UpdateBounds`
    // Of the last mesh. Kept while `mesh` is null, because the next mesh is often the same.
    std::shared_ptr<MeshTree> meshTree_;
};

} // namespace engine
