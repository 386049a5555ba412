// Simulates the scene's rigid bodies and joints, and calls the callbacks for triggers and collisions. Costs
// nothing while there are no bodies.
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
    // Call it when colliders or bodies are added: the next step assigns colliders to bodies again.
    void Regroup() { mustAssignColliders_ = true; }
    void Step(float seconds);
    std::vector<Ref<Collider>> TouchedBy(const Rigidbody& body) const;

  private:
    using Pair = std::pair<Ref<Collider>, Ref<Collider>>;
    struct Simulation;
    void AssignColliders();
    void PrepareCollider(Collider& collider);
    void PrepareBody(Rigidbody& body);
    void BuildBody(Rigidbody& body);
    void DetachJoints(const Rigidbody& body); // from all joints, which are created again in the next step
    void ConnectJoint(Joint& joint);
    std::vector<Pair> FindTriggerOverlaps();
    std::vector<Pair> FindCollisions();

    PhysicsWorld& world_;
    std::vector<Rigidbody*> bodies_; // parents before their children
    std::vector<Joint*> joints_;
    std::vector<Pair> triggerOverlaps_, collisions_;
    bool mustAssignColliders_ = false;
    std::unique_ptr<Simulation> simulation_; // created with the first body
};

} // namespace engine
