// Everything that falls, flies and touches: runs the rigid bodies of the scene and tells who entered what.
// Costs nothing while there are none.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {

class Collider;
class PhysicsWorld;
class Rigidbody;

class Bodies {
  public:
    explicit Bodies(PhysicsWorld& world);
    ~Bodies();

    void Join(Rigidbody& body);
    void Leave(Rigidbody& body);
    void Forget(Collider& collider);
    void Regroup() { regroup_ = true; } // colliders or bodies came: see anew which belongs to which
    void Step(float seconds);

  private:
    using Pair = std::pair<Ref<Collider>, Ref<Collider>>;
    struct Inside;
    void FindOwners();
    void PrepareStanding(Collider& collider);
    void PrepareBody(Rigidbody& body);
    void Build(Rigidbody& body);
    std::vector<Pair> Overlaps();
    std::vector<Pair> Collisions();

    PhysicsWorld& world_;
    std::vector<Rigidbody*> bodies_;
    std::vector<Pair> inTriggers_, colliding_;
    bool regroup_ = false;
    std::unique_ptr<Inside> inside_; // from the first body on
};

} // namespace engine
