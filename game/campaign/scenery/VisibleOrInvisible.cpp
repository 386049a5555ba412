#include "game/campaign/scenery/VisibleOrInvisible.h"

#include "engine/physics/Physics.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/spare/core/DebugDraw.h"

namespace game {

REGISTER_COMPONENT(VisibleOrInvisible)

void VisibleOrInvisible::OnUpdate() {
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    canSee = hunter && IsVisibleFrom(hunter->transform->Position());
}

bool VisibleOrInvisible::IsVisibleFrom(Vector3 hunterPosition) const {
    const Vector3 ownPosition = transform->Position(), direction = Normalized(hunterPosition - ownPosition);
    const Vector3 lineStart = ownPosition + direction * startPosOffset + kUp * startUpOffset,
                  lineEnd = hunterPosition - direction * endPosOffset + kUp * endUpOffset;
    DebugDraw::DrawLine(lineStart, lineEnd, {1, 0.92f, 0.016f, 1});
    const auto obstacleHit = Physics::Line(lineStart, lineEnd);
    return !obstacleHit || !obstacleHit->collider->object->tag.empty();
}

} // namespace game
