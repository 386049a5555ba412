// Everything that falls, flies and touches: runs the rigid bodies of the scene and tells who entered what.
// Costs nothing while there are none.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Ref.h"

namespace engine {

class Collider;
class Joint;
class PhysicsWorld;
class Rigidbody;

class Bodies {
  public:
    explicit Bodies(PhysicsWorld& world);
    ~Bodies();

    void Join(Rigidbody& body);
    void Leave(Rigidbody& body);
    void Join(Joint& joint) { joints_.push_back(&joint); }
    void Leave(Joint& joint);
    void Forget(Collider& collider);
    void Regroup() { regroup_ = true; } // colliders or bodies came: see anew which belongs to which
    void Step(float seconds);
    std::vector<Ref<Collider>> TouchedBy(const Rigidbody& body) const;

  private:
    using Pair = std::pair<Ref<Collider>, Ref<Collider>>;
    struct Inside;
    void FindOwners();
    void PrepareStanding(Collider& collider);
    void PrepareBody(Rigidbody& body);
    void Build(Rigidbody& body);
    void Detach(const Rigidbody& body); // from all joints: they are made anew with the next step
    void Tie(Joint& joint);
    std::vector<Pair> Overlaps();
    std::vector<Pair> Collisions();

    PhysicsWorld& world_;
    std::vector<Rigidbody*> bodies_; // whoever carries others before them
    std::vector<Joint*> joints_;
    std::vector<Pair> inTriggers_, colliding_;
    bool regroup_ = false;
    std::unique_ptr<Inside> inside_; // from the first body on
};

} // namespace engine
