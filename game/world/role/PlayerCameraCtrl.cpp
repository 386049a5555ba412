#include "game/world/role/PlayerCameraCtrl.h"

#include "engine/frame/Time.h"

namespace game {

REGISTER_COMPONENT(PlayerCamera)
REGISTER_COMPONENT(EnvironCamera)
REGISTER_COMPONENT(PlayerCameraCtrl)

// ---- One camera ----

void BattleCamera::OnCreated() {
    cameraFov = camera->fieldOfView;
}

void BattleCamera::SetFov(float degrees) {
    camera->fieldOfView = isZoomSuspended_ ? normalFov : degrees;
    camera->samples = camera->fieldOfView < normalFov ? 4 : 0; // edges must be smooth in the scope
    cameraFov = degrees;
}

void BattleCamera::HideZoom(bool isHidden) {
    isZoomSuspended_ = isHidden;
    SetFov(cameraFov);
}

void BattleCamera::FovForwardHunt(float seconds, float targetFov, bool realTime) {
    zoomTween_.Kill();
    if (seconds <= Time::dt) return SetFov(targetFov);
    zoomTween_ = TweenTo(
        camera, [this] { return camera->fieldOfView; }, [this](float degrees) { SetFov(degrees); }, targetFov,
        seconds);
    if (auto cameras = object->NearestAbove<PlayerCameraCtrl>()) zoomTween_.Eased(cameras->fovForward);
    if (realTime) zoomTween_.RealTime();
}

void BattleCamera::Reset() {
    zoomTween_.Kill();
    isZoomSuspended_ = false;
    SetFov(normalFov);
}

// ---- Both cameras ----

void PlayerCameraCtrl::Reset() {
    playerCamera->Reset();
    environCamera->Reset();
}

void PlayerCameraCtrl::ExitGame() {
    playerCamera->ExitGame();
    environCamera->ExitGame();
}

void PlayerCameraCtrl::ActiveCamera(bool isActive) {
    playerCamera->object->SetActive(isActive);
    environCamera->object->SetActive(isActive);
}

} // namespace game
