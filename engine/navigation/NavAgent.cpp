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
    way_.clear();
    if (OnMesh()) way_ = land->Way(transform->Position(), point);
}

void NavAgent::ResetPath() {
    way_.clear();
    destination_ = transform->Position();
}

float NavAgent::RemainingDistance() const {
    float length = 0;
    Vector3 from = transform->Position();
    for (Vector3 corner : way_) length += glm::distance(std::exchange(from, corner), corner);
    return length;
}

void NavAgent::OnEnabled() {
    destination_ = transform->Position();
}
void NavAgent::OnDisabled() {
    way_.clear();
    currentSpeed_ = 0;
}

void NavAgent::OnUpdate() {
    const float before = std::exchange(currentSpeed_, 0.0f);
    if (isStopped || way_.empty() || Time::dt <= 0) return;
    const float remaining = RemainingDistance();
    if (remaining <= stoppingDistance + 0.01f) return way_.clear();

    currentSpeed_ = std::min(speed, before + acceleration * Time::dt);
    const float step = std::min(currentSpeed_ * Time::dt, remaining - stoppingDistance);
    Vector3 at = transform->Position();
    const Vector3 from = at;
    for (float left = step; left > 0 && !way_.empty();) {
        const float far = glm::distance(at, way_.front());
        if (far > left) {
            at += (way_.front() - at) * (left / far);
            break;
        }
        at = way_.front();
        left -= far;
        way_.erase(way_.begin());
    }
    Vector3 ahead = at - from;
    ahead.y = 0; // stays upright on a slope
    if (land)
        if (auto ground = land->Nearest(at, 1)) at.y = ground->y;
    transform->SetPosition(at);
    if (glm::length(ahead) < 1e-4f) return;
    const Quaternion facing = transform->Rotation(), goal = LookRotation(ahead);
    const float angle = Angle(facing, goal);
    if (angle > 0.01f)
        transform->SetRotation(Slerp(facing, goal, std::min(1.0f, angularSpeed * Time::dt / angle)));
}

} // namespace engine
