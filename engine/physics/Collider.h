// Shapes that rays hit and bodies touch. They follow their object's place and scale.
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
    // A trigger stops nothing. It tells the components of both objects when something enters or leaves it, if
    // one of the two has a rigid body.
    bool trigger = false;

    void Touch() { touched_ = true; } // call it after changing the shape's fields while running

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Collider, Component, trigger)

  protected:
    friend class PhysicsWorld;
    friend class Bodies;
    // A ray from `from` along `way`: how far it comes, 0 to 1, and what it meets there. Never from inside.
    struct Meeting {
        float part = 0;
        Vector3 normal{0}; // of any length
    };
    virtual bool Meet(Vector3 from, Vector3 way, Meeting& meeting) const = 0;
    virtual void Settle() = 0; // works out where it stands in the world, with its bounds
    // For bodies: the shape in metres, round `middle` of the object. `moves`: it must be a solid without
    // hollows.
    virtual std::shared_ptr<btCollisionShape> MakeShape(bool moves, Vector3& middle) const = 0;

    Vector3 min_{0}, max_{0}; // in the world

  private:
    bool touched_ = true;
    uint32_t place_ = 0;  // the transform's version when it settled
    uint32_t shaped_ = 0; // rises when the shape itself changes
    btDbvtNode* leaf_ = nullptr;
    std::shared_ptr<ColliderSolid> solid_;
};

class BoxCollider : public Collider {
  public:
    Vector3 center{0}, size{1};
    REFLECT(BoxCollider, Collider, center, size)

  protected:
    bool Meet(Vector3 from, Vector3 way, Meeting& meeting) const override;
    void Settle() override;
    std::shared_ptr<btCollisionShape> MakeShape(bool moves, Vector3& middle) const override;

  private:
    Matrix4 toLocal_{1};
};

class SphereCollider : public Collider {
  public:
    Vector3 center{0};
    float radius = 0.5f;
    REFLECT(SphereCollider, Collider, center, radius)

  protected:
    bool Meet(Vector3 from, Vector3 way, Meeting& meeting) const override;
    void Settle() override;
    std::shared_ptr<btCollisionShape> MakeShape(bool moves, Vector3& middle) const override;

  private:
    Vector3 middle_{0};
    float reach_ = 0;
};

class CapsuleCollider : public Collider {
  public:
    Vector3 center{0};
    float radius = 0.5f, height = 2; // over all
    int axis = 1;                    // 0 x, 1 y, 2 z
    REFLECT(CapsuleCollider, Collider, center, radius, height, axis)

  protected:
    bool Meet(Vector3 from, Vector3 way, Meeting& meeting) const override;
    void Settle() override;
    std::shared_ptr<btCollisionShape> MakeShape(bool moves, Vector3& middle) const override;

  private:
    Vector3 low_{0}, high_{0}; // the middles of its round ends
    float reach_ = 0;
};

class MeshCollider : public Collider {
  public:
    // Hit from both sides. A mesh that is filled anew each frame (see BakeSkinned) is noticed by its version.
    std::shared_ptr<Mesh> mesh;
    void SetMesh(std::shared_ptr<Mesh> other) { mesh = std::move(other); }
    REFLECT(MeshCollider, Collider, mesh)

  protected:
    bool Meet(Vector3 from, Vector3 way, Meeting& meeting) const override;
    void Settle() override;
    std::shared_ptr<btCollisionShape> MakeShape(bool moves, Vector3& middle) const override;

  private:
    friend class PhysicsWorld;
    bool Outdated() const;
    Matrix4 toLocal_{1};
    uint32_t seen_ = 0; // the mesh's version when it settled
    // Of the last mesh: kept while there is none, because the next is often the same.
    std::shared_ptr<MeshTree> tree_;
};

} // namespace engine
