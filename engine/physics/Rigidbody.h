// Lets an object fall, fly and bounce with the colliders on it and below it.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Collider;
struct RigidbodyState;

class Rigidbody : public Component {
  public:
    float mass = 1;
    float drag = 0;            // share of the speed lost a second
    float angularDrag = 0.05f; // and of the spin
    bool gravity = true;
    bool kinematic = false; // moved by its transform alone; pushes others and sets off triggers

    Vector3 Velocity() const { return velocity_; }
    void SetVelocity(Vector3 metresPerSecond) { velocity_ = metresPerSecond; }
    void AddForce(Vector3 newtons); // for one physics step

    std::vector<Ref<Collider>> Touching() const; // what its solid colliders have met in the last step

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Rigidbody, Component, mass, drag, angularDrag, gravity, kinematic)

  private:
    friend class Bodies;
    Vector3 velocity_{0}, angularVelocity_{0}; // the latter in degrees a second round each axis
    std::shared_ptr<RigidbodyState> state_;    // while it is active
};

} // namespace engine
