#include "engine/navigation/NavAgent.h"

#include <algorithm>
#include <utility>

#include "engine/frame/Time.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(NavAgent)

bool NavAgent::OnMesh() const {
    return land && land->Nearest(transform->Position(), 1);
}

void NavAgent::SetDestination(Vector3 point) {
    destination_ = point;
    pathCorners_.clear();
    if (OnMesh()) pathCorners_ = land->Way(transform->Position(), point);
}

void NavAgent::ResetPath() {
    pathCorners_.clear();
    destination_ = transform->Position();
}

float NavAgent::RemainingDistance() const {
    float pathLength = 0;
    Vector3 previousPoint = transform->Position();
    for (Vector3 corner : pathCorners_)
        pathLength += glm::distance(std::exchange(previousPoint, corner), corner);
    return pathLength;
}

void NavAgent::OnEnabled() {
    destination_ = transform->Position();
}
void NavAgent::OnDisabled() {
    pathCorners_.clear();
    currentSpeed_ = 0;
}

void NavAgent::OnUpdate() {
    const float previousSpeed = std::exchange(currentSpeed_, 0.0f);
    if (isStopped || pathCorners_.empty() || Time::dt <= 0) return;
    const float remainingDistance = RemainingDistance();
    if (remainingDistance <= stoppingDistance + 0.01f) return pathCorners_.clear();

    currentSpeed_ = std::min(speed, previousSpeed + acceleration * Time::dt);
    const float stepLength = std::min(currentSpeed_ * Time::dt, remainingDistance - stoppingDistance);
    Vector3 position = transform->Position();
    const Vector3 startPosition = position;
    for (float distanceLeft = stepLength; distanceLeft > 0 && !pathCorners_.empty();) {
        const float cornerDistance = glm::distance(position, pathCorners_.front());
        if (cornerDistance > distanceLeft) {
            position += (pathCorners_.front() - position) * (distanceLeft / cornerDistance);
            break;
        }
        position = pathCorners_.front();
        distanceLeft -= cornerDistance;
        pathCorners_.erase(pathCorners_.begin());
    }
    Vector3 movement = position - startPosition;
    movement.y = 0; // stays upright on a slope
    if (land)
        if (auto meshPoint = land->Nearest(position, 1)) position.y = meshPoint->y;
    transform->SetPosition(position);
    if (glm::length(movement) < 1e-4f) return;
    const Quaternion rotation = transform->Rotation(), targetRotation = LookRotation(movement);
    const float angle = Angle(rotation, targetRotation);
    if (angle > 0.01f)
        transform->SetRotation(
            Slerp(rotation, targetRotation, std::min(1.0f, angularSpeed * Time::dt / angle)));
}

} // namespace engine
