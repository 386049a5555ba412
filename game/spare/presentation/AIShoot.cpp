#include "game/spare/presentation/AIShoot.h"

#include "engine/physics/Physics.h"
#include "game/presentation/effects/EffectController.h"

namespace game {

REGISTER_COMPONENT(AIShoot)

void AIShoot::SetPos(Vector3 start, Vector3 end) {
    const Vector3 target = end - kUp;
    const float distance = glm::distance(start, target);
    transform->SetPosition(lastPos = start);
    transform->LookAt(target);
    way_.Kill();
    if (distance == 0) return; // already there
    way_ = TweenPosition(transform, target, distance / std::max(bulletSpeed, 1.0f));
    way_.Eased(Ease::Linear).OnComplete([self = Ref(this)] { self->m_isComplete = true; });
}

void AIShoot::Stop() {
    way_.Kill();
    m_isComplete = true;
}

void AIShoot::OnLateUpdate() {
    if (!way_.Playing()) return;
    const Vector3 now = transform->Position();
    if (now == lastPos) return;
    const auto hit = Physics::Line(std::exchange(lastPos, now), now);
    if (hit && hit->collider->object->layer == 0) EffectController::Instance().Recover(this);
}

} // namespace game
