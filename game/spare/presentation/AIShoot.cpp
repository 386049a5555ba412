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
    flight_.Kill();
    if (distance == 0) return; // already there
    flight_ = TweenPosition(transform, target, distance / std::max(bulletSpeed, 1.0f));
    flight_.Eased(Ease::Linear).OnComplete([self = Ref(this)] { self->m_isComplete = true; });
}

void AIShoot::Stop() {
    flight_.Kill();
    m_isComplete = true;
}

void AIShoot::OnLateUpdate() {
    if (!flight_.Playing()) return;
    const Vector3 position = transform->Position();
    if (position == lastPos) return;
    const auto hit = Physics::Line(std::exchange(lastPos, position), position);
    if (hit && hit->collider->object->layer == 0) EffectController::Instance().Recover(this);
}

} // namespace game
