// Walks its object over the land, round whatever stands there:
//
//     NavAgent::land = NavMesh::Build(…);
//     walker->Get<NavAgent>()->SetDestination(door);
//
// Without land under its feet it stands still.
#pragma once

#include <memory>
#include <vector>

#include "engine/navigation/NavMesh.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class NavAgent : public Component {
  public:
    static inline std::shared_ptr<NavMesh> land; // of the ground that is loaded; who built it lets it go

    float speed = 3.5f, angularSpeed = 360; // metres and degrees a second
    float acceleration = 8;
    float stoppingDistance = 0;
    bool isStopped = false; // for a while: the way is kept

    void SetDestination(Vector3 point); // when nobody gets there, it stays where it is
    Vector3 Destination() const { return destination_; }
    void ResetPath();
    float RemainingDistance() const; // along its way
    float CurrentSpeed() const { return currentSpeed_; }
    Vector3 Velocity() const { return transform->Forward() * currentSpeed_; }
    bool OnMesh() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

    REFLECT(NavAgent, Component, speed, angularSpeed, acceleration, stoppingDistance)

  private:
    std::vector<Vector3> way_; // the corners that are still to come
    Vector3 destination_{0};
    float currentSpeed_ = 0;
};

} // namespace engine
