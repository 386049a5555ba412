// Moves an object by the laws of physics, with the colliders on it and on its children.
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
    float drag = 0;            // share of the speed that is lost per second
    float angularDrag = 0.05f; // the same for the rotation
    bool gravity = true;
    bool kinematic = false; // moved only by its transform; pushes other bodies and activates triggers

    Vector3 Velocity() const { return velocity_; }
    void SetVelocity(Vector3 metresPerSecond) { velocity_ = metresPerSecond; }
    void AddForce(Vector3 newtons); // for one physics step

    std::vector<Ref<Collider>> Touching() const; // what its colliders have hit in the last step

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Rigidbody, Component, mass, drag, angularDrag, gravity, kinematic)

  private:
    friend class Bodies;
    Vector3 velocity_{0}, angularVelocity_{0};     // the latter in degrees per second around each axis
    std::shared_ptr<RigidbodyState> physicsState_; // null while it is disabled
};

} // namespace engine
