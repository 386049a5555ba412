#include "game/campaign/scenery/SightLine.h"

#include "engine/render/effects/LineRenderer.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"

namespace game {

REGISTER_COMPONENT(SightLine)

void SightLine::OnActive(bool isActive) {
    object->SetActive(isActive);
    displayActive = isActive;
    if (!isActive) strength = 0;
}

void SightLine::OnLateUpdate() {
    if (!displayActive) return;
    vertexList.clear();
    groundDetected = false;
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    if (!hunter) return;
    velocity = hunter->camera->transform->Forward() * strength;
    vertexList.push_back(transform->Position());
    Vector3 currentVelocity = velocity;
    while (!groundDetected && static_cast<int>(vertexList.size()) < maxVertexcount) {
        const Vector3 start = vertexList.back(), end = start + currentVelocity * vertexDelta;
        currentVelocity += Physics::gravity * vertexDelta;
        vertexList.push_back(end);
        if (auto hit = Physics::Line(start, end, ~excludeLayers)) {
            hitInfo = *hit;
            vertexList.back() = hit->point;
            groundDetected = true;
        }
    }
    if (Ref<LineRenderer> line = Get<LineRenderer>()) line->points = vertexList;
}

} // namespace game
