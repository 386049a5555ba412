// Holds all active colliders in a tree, sorted by position. Colliders add and remove themselves. For ray
// casts use Physics.h.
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
    Bodies& GetBodies() { return *bodies_; }

    // Updates the colliders on these layers whose transform, mesh or shape has changed. Fast if none has.
    void UpdateColliders(uint32_t layers = ~0u);
    // Returns the nearest hit. Adds all hits to `allHits`, if it isn't null. `direction` must have length 1.
    std::optional<RayHit> Cast(Vector3 origin, Vector3 direction, float length, uint32_t layers,
                               std::vector<RayHit>* allHits);
    // Returns the colliders whose bounds overlap this box.
    std::vector<Collider*> CollidersInBox(Vector3 min, Vector3 max) const;

  private:
    struct Tree;
    std::vector<Collider*> colliders_;
    std::vector<MeshCollider*> meshColliders_;
    std::unique_ptr<Tree> colliderTree_;
    std::unique_ptr<Bodies> bodies_;
    uint32_t lastMovementCount_ = 0; // `Transform::Movements()` at the last update
    bool hasSkippedChanges_ = false; // the last update left out changed colliders on other layers
};

} // namespace engine
