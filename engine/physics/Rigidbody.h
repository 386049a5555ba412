// Lets an object fall, fly and bounce with the colliders on it and below it.
#pragma once

#include <memory>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

struct RigidbodyState;

class Rigidbody : public Component {
  public:
    float mass = 1;
    float drag = 0; // share of the speed lost a second
    bool gravity = true;
    bool kinematic = false; // moved by its transform alone; pushes others and sets off triggers

    Vector3 Velocity() const { return velocity_; }
    void SetVelocity(Vector3 metresPerSecond) { velocity_ = metresPerSecond; }
    Vector3 AngularVelocity() const { return angularVelocity_; } // degrees a second round each axis
    void SetAngularVelocity(Vector3 degreesPerSecond) { angularVelocity_ = degreesPerSecond; }

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Rigidbody, Component, mass, drag, gravity, kinematic)

  private:
    friend class Bodies;
    Vector3 velocity_{0}, angularVelocity_{0};
    std::shared_ptr<RigidbodyState> state_; // while it is active
};

} // namespace engine
