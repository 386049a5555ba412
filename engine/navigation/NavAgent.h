// Makes its object walk to a destination, around all obstacles:
//
//     NavAgent::land = NavMesh::Build(…);
//     walker->Get<NavAgent>()->SetDestination(door);
//
// It only walks on the navigation mesh. If there is none at its place, it stands still.
#pragma once

#include <memory>
#include <vector>

#include "engine/navigation/NavMesh.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class NavAgent : public Component {
  public:
    static inline std::shared_ptr<NavMesh> land; // of the loaded ground; set and reset by the game

    float speed = 3.5f, angularSpeed = 360; // metres and degrees per second
    float acceleration = 8;
    float stoppingDistance = 0;
    bool isStopped = false; // pauses; the path is kept

    void SetDestination(Vector3 point); // if there is no path to it, stays where it is
    Vector3 Destination() const { return destination_; }
    void ResetPath();
    float RemainingDistance() const; // along the path, in metres
    float CurrentSpeed() const { return currentSpeed_; }
    Vector3 Velocity() const { return transform->Forward() * currentSpeed_; }
    bool OnMesh() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

    REFLECT(NavAgent, Component, speed, angularSpeed, acceleration, stoppingDistance)

  private:
    std::vector<Vector3> pathCorners_; // the remaining corners of the path
    Vector3 destination_{0};
    float currentSpeed_ = 0;
};

} // namespace engine
