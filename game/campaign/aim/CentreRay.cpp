#include "game/campaign/aim/CentreRay.h"

#include "engine/frame/Time.h"
#include "engine/scene/Layers.h"
#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

CentreRay::CentreRay() {
    GamePlay::Instance()->OnGameLateUpdate.Add(this, &CentreRay::Look);
}

void CentreRay::Look() {
    constexpr float kFar = 100, kLong = 0.5f;
    const Ref<PlayerCameraCtrl> eyes = PlayerCameraCtrl::Instance();
    if (!eyes) return;
    m_targetTime += Time::dt;
    const Camera& eye = *eyes->playerCamera->camera;
    const Ray sight = eye.ScreenRay(eye.Size() / 2.f);
    const auto hit = Physics::Ray(sight.origin, sight.direction, kFar, ~Layers::Mask({"Player"}));
    if (!hit) return;
    hitInfo = hit;
    const Ref<IHitObject> seen = hit->collider->object->Get<IHitObject>();
    if (seen != target) {
        target = seen;
        m_targetTime = 0;
        dispatchTargetChanged = false;
    } else if (m_targetTime > kLong && !std::exchange(dispatchTargetChanged, true)) {
        EventCenter::Dispatch(ConstKey::OnRoleTargetChanged, target, m_targetTime);
    }
}

} // namespace game
