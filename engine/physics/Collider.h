// Shapes that rays hit and bodies touch. They follow their object's place and scale.
#pragma once

#include <memory>

#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

namespace engine {

struct ColliderShape;

class Collider : public Component {
  public:
    Collider();
    ~Collider() override;

    // A trigger stops nothing; it tells the components of both objects when something with a rigid body on
    // either side enters or leaves it.
    bool trigger = false;

    void Touch(); // call it after changing the shape's fields while running

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Collider, Component, trigger)

  private:
    friend class PhysicsWorld;
    std::unique_ptr<ColliderShape> shape_; // while it is active
};

class BoxCollider : public Collider {
  public:
    Vector3 center{0}, size{1};
    REFLECT(BoxCollider, Collider, center, size)
};

class SphereCollider : public Collider {
  public:
    Vector3 center{0};
    float radius = 0.5f;
    REFLECT(SphereCollider, Collider, center, radius)
};

class CapsuleCollider : public Collider {
  public:
    Vector3 center{0};
    float radius = 0.5f, height = 2; // over all
    int axis = 1;                    // 0 x, 1 y, 2 z
    REFLECT(CapsuleCollider, Collider, center, radius, height, axis)
};

class MeshCollider : public Collider {
  public:
    std::shared_ptr<Mesh> mesh; // hit from both sides
    // A mesh that is filled anew each frame (see BakeSkinned) may be set again or just touched.
    void SetMesh(std::shared_ptr<Mesh> other);
    REFLECT(MeshCollider, Collider, mesh)
};

} // namespace engine
