// All active colliders, sorted by where they are. Physics.h asks it; colliders join and leave by themselves.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/physics/Physics.h"

namespace engine {

class Bodies;
class Runtime;

class PhysicsWorld {
  public:
    explicit PhysicsWorld(Runtime& runtime);
    ~PhysicsWorld();
    static PhysicsWorld& Current();

    void Join(Collider& collider);
    void Leave(Collider& collider);
    const std::vector<Collider*>& Colliders() const { return colliders_; }
    Bodies& Moving() { return *bodies_; }

    // Brings the colliders of these layers up to date with their transforms and meshes. Cheap while nothing
    // moved.
    void Settle(uint32_t layers = ~0u);
    // The nearest hit; `all`, if given, gets every one. `direction` is of length 1.
    std::optional<RayHit> Cast(Vector3 origin, Vector3 direction, float length, uint32_t layers,
                               std::vector<RayHit>* all);
    // Those whose bounds meet this box.
    std::vector<Collider*> Near(Vector3 min, Vector3 max) const;

  private:
    struct Tree;
    std::vector<Collider*> colliders_;
    std::vector<MeshCollider*> meshes_;
    std::unique_ptr<Tree> tree_;
    std::unique_ptr<Bodies> bodies_;
    uint32_t movements_ = 0;
    bool othersWait_ = false; // of other layers than those that were asked for last
};

} // namespace engine
