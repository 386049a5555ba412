#include "game/campaign/aim/CentreRay.h"

#include "engine/frame/Time.h"
#include "engine/scene/Layers.h"
#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

CentreRay::CentreRay() {
    GamePlay::Instance()->OnGameLateUpdate.Add(this, &CentreRay::UpdateTarget);
}

void CentreRay::UpdateTarget() {
    constexpr float kMaxDistance = 100, kDwellSeconds = 0.5f;
    const Ref<PlayerCameraCtrl> cameras = PlayerCameraCtrl::Instance();
    if (!cameras) return;
    m_targetTime += Time::dt;
    const Camera& camera = *cameras->playerCamera->camera;
    const Ray centreRay = camera.ScreenRay(camera.Size() / 2.f);
    const auto hit =
        Physics::Ray(centreRay.origin, centreRay.direction, kMaxDistance, ~Layers::Mask({"Player"}));
    if (!hit) return;
    hitInfo = hit;
    const Ref<IHitObject> newTarget = hit->collider->object->Get<IHitObject>();
    if (newTarget != target) {
        target = newTarget;
        m_targetTime = 0;
        dispatchTargetChanged = false;
    } else if (m_targetTime > kDwellSeconds && !std::exchange(dispatchTargetChanged, true)) {
        EventCenter::Dispatch(ConstKey::OnRoleTargetChanged, target, m_targetTime);
    }
}

} // namespace game
