#include "game/campaign/aim/EyeStates.h"

#include <algorithm>

#include "game/campaign/CampaignEvents.h"
#include "game/campaign/arms/ArrowFlight.h"
#include "game/campaign/arms/view/Weapon.h"
#include "game/core/EventCenter.h"
#include "game/gun/Role.h"
#include "game/player/weapons/WeaponInfo.h"

namespace game {

namespace {

// Returns the seconds until the bow is fully drawn, and the seconds within which letting go cancels the shot.
std::pair<float, float> DrawTimes(const Role& role) {
    if (!role.gun) return {0, 0};
    const WeaponData& bow = *role.gun->WeaponInfo.weaponData;
    return {GetDrawFullTime(bow), CancelTime(bow)};
}

} // namespace

EyeStates::EyeStates(Role& role, const EyeSettings& settings)
    : role_(&role), settings_(settings),
      eyes_{{role.camera->playerCamera, {}, {}}, {role.camera->environCamera, {}, {}}} {
    role.Buffs().onAddBuff.Add(this, &EyeStates::OnAddBuff);
    role.Buffs().onRemoveBuff.Add(this, &EyeStates::OnRemoveBuff);
}

EyeStates::~EyeStates() {
    StopMoveFireAnim();
    for (Eye& eye : eyes_) {
        eye.zoom.Kill();
        if (!eye.camera) continue;
        eye.camera->Reset();
        eye.camera->object->SetActive(true);
    }
}

void EyeStates::OnAddBuff(Buff& buff) {
    switch (buff.buffID) {
    case BuffID::DrawShot:
        if (!settings_.FixedFOV) FovForward();
        break;
    case BuffID::DrawPrepar: return FovBackwardPause();
    case BuffID::Shot:
        if (!settings_.FixedFOV) FovBackward(settings_.backDelay);
        return FireShake();
    case BuffID::DrawFull: return FullShake();
    case BuffID::DrawBreak:
        if (!settings_.FixedFOV) FovBackward(0);
        break;
    case BuffID::HoldBreath: return FovForwardHoldbreath();
    case BuffID::LastArrow: return StartLastArrow();
    case BuffID::HurtShake: return PlayHurtShake();
    default: break;
    }
}

void EyeStates::OnRemoveBuff(Buff& buff) {
    if (buff.buffID == BuffID::LastArrow) return StopLastArrow();
    if (settings_.FixedFOV) return;
    switch (buff.buffID) {
    case BuffID::DrawPrepar: return FovBackwardToPlay();
    case BuffID::Shot:
    case BuffID::ShotExpend:
    case BuffID::HoldBreath: return FovBackward(0);
    default: break;
    }
}

// ---- Zoom ----

void EyeStates::Zoom(float degrees, float seconds, float delay) {
    for (Eye& eye : eyes_) {
        eye.camera->ExitGame(); // stops the scope's own zoom
        eye.zoom.Kill();
        eye.zoom =
            TweenTo(
                eye.camera, [camera = eye.camera] { return camera->camera->fieldOfView; },
                [camera = eye.camera](float fov) { camera->cameraFov = camera->camera->fieldOfView = fov; },
                degrees, seconds)
                .Delay(delay);
    }
}

void EyeStates::FovForward() {
    const auto [full, cancel] = DrawTimes(*role_);
    Zoom(settings_.targetFov, std::max(full - cancel, 0.f));
}
void EyeStates::FovForwardHoldbreath() {
    Zoom(settings_.targetFov, DrawTimes(*role_).first);
}
void EyeStates::FovForward(float seconds, float degrees) {
    Zoom(degrees, seconds);
}
void EyeStates::FovBackward(float delay) {
    Zoom(eyes_[1].camera->normalFov, settings_.fovBackTime, delay);
}
void EyeStates::FovBackwardPause() {
    for (Eye& eye : eyes_) eye.zoom.Pause();
}
void EyeStates::FovBackwardToPlay() {
    for (Eye& eye : eyes_) eye.zoom.Play();
}

// ---- Trembling ----

void EyeStates::FireShake() {
    Zoom(eyes_[1].camera->normalFov, 0.2f);
}

void EyeStates::FullShake() {
    Zoom(1.1f * eyes_[1].camera->camera->fieldOfView, 0.1f);
    if (const Ref<Weapon> bow = Weapon::InHand()) bow->animatorCtrl->Play(RoleAnimType::DrawWait, "0");
}

void EyeStates::PlayHurtShake() {
    constexpr int kTimes = 10;
    for (Eye& eye : eyes_) {
        Sequence blow;
        blow.Target(eye.camera);
        for (int i = 0; i < kTimes; ++i) {
            const float left = 1 - static_cast<float>(i + 1) / kTimes;
            blow.Append(TweenLocalRotation(eye.camera->transform,
                                           FromEuler((i % 2 ? -left : left) * settings_.shakeAffect),
                                           settings_.shakeTime / kTimes));
        }
        if (&eye == &eyes_[1])
            blow.OnComplete([role = role_] {
                if (role) role->RemoveBuff(BuffID::HurtShake);
            });
    }
}

void EyeStates::StartLastArrow() {
    EventCenter::Dispatch(ConstKey::LastArrow);
    for (Eye& eye : eyes_) eye.camera->object->SetActive(false);
}
void EyeStates::StopLastArrow() {
    for (Eye& eye : eyes_)
        if (eye.camera) eye.camera->object->SetActive(true);
}

void EyeStates::StartMoveFireAnim() {
    StopMoveFireAnim();
    for (Eye& eye : eyes_)
        eye.sway =
            TweenLocalRotation(eye.camera->transform, FromEuler({-0.6f, -0.6f, 0}), 0.6f).Loops(-1, true);
}
void EyeStates::StopMoveFireAnim() {
    for (Eye& eye : eyes_) {
        if (eye.sway && eye.camera) eye.camera->transform->SetLocalRotation(kIdentity);
        eye.sway.Kill();
    }
}

} // namespace game
