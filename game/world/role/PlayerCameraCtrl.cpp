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
    camera->fieldOfView = hidesZoom_ ? normalFov : degrees;
    camera->samples = camera->fieldOfView < normalFov ? 4 : 0; // edges must be smooth in the scope
    cameraFov = degrees;
}

void BattleCamera::HideZoom(bool hides) {
    hidesZoom_ = hides;
    SetFov(cameraFov);
}

void BattleCamera::FovForwardHunt(float seconds, float target, bool realTime) {
    zoom_.Kill();
    if (seconds <= Time::dt) return SetFov(target);
    zoom_ = TweenTo(
        camera, [this] { return camera->fieldOfView; }, [this](float degrees) { SetFov(degrees); }, target,
        seconds);
    if (auto ctrl = object->NearestAbove<PlayerCameraCtrl>()) zoom_.Eased(ctrl->fovForward);
    if (realTime) zoom_.RealTime();
}

void BattleCamera::Reset() {
    zoom_.Kill();
    hidesZoom_ = false;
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

void PlayerCameraCtrl::ActiveCamera(bool active) {
    playerCamera->object->SetActive(active);
    environCamera->object->SetActive(active);
}

} // namespace game
