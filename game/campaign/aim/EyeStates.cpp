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
      views_{{role.camera->playerCamera, {}, {}}, {role.camera->environCamera, {}, {}}} {
    role.Buffs().onAddBuff.Add(this, &EyeStates::OnAddBuff);
    role.Buffs().onRemoveBuff.Add(this, &EyeStates::OnRemoveBuff);
}

EyeStates::~EyeStates() {
    StopMoveFireAnim();
    for (View& view : views_) {
        view.zoomTween.Kill();
        if (!view.camera) continue;
        view.camera->Reset();
        view.camera->object->SetActive(true);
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

void EyeStates::ZoomTo(float targetFov, float seconds, float delay) {
    for (View& view : views_) {
        view.camera->ExitGame(); // stops the scope's own zoom
        view.zoomTween.Kill();
        view.zoomTween =
            TweenTo(
                view.camera, [camera = view.camera] { return camera->camera->fieldOfView; },
                [camera = view.camera](float fov) { camera->cameraFov = camera->camera->fieldOfView = fov; },
                targetFov, seconds)
                .Delay(delay);
    }
}

void EyeStates::FovForward() {
    const auto [fullDrawSeconds, cancelSeconds] = DrawTimes(*role_);
    ZoomTo(settings_.targetFov, std::max(fullDrawSeconds - cancelSeconds, 0.f));
}
void EyeStates::FovForwardHoldbreath() {
    ZoomTo(settings_.targetFov, DrawTimes(*role_).first);
}
void EyeStates::FovForward(float seconds, float targetFov) {
    ZoomTo(targetFov, seconds);
}
void EyeStates::FovBackward(float delay) {
    ZoomTo(views_[1].camera->normalFov, settings_.fovBackTime, delay);
}
void EyeStates::FovBackwardPause() {
    for (View& view : views_) view.zoomTween.Pause();
}
void EyeStates::FovBackwardToPlay() {
    for (View& view : views_) view.zoomTween.Play();
}

// ---- Trembling ----

void EyeStates::FireShake() {
    ZoomTo(views_[1].camera->normalFov, 0.2f);
}

void EyeStates::FullShake() {
    ZoomTo(1.1f * views_[1].camera->camera->fieldOfView, 0.1f);
    if (const Ref<Weapon> bow = Weapon::InHand()) bow->animatorCtrl->Play(RoleAnimType::DrawWait, "0");
}

void EyeStates::PlayHurtShake() {
    constexpr int kSwings = 10;
    for (View& view : views_) {
        Sequence shakeSequence;
        shakeSequence.Target(view.camera);
        for (int i = 0; i < kSwings; ++i) {
            const float amplitude = 1 - static_cast<float>(i + 1) / kSwings;
            shakeSequence.Append(TweenLocalRotation(
                view.camera->transform, FromEuler((i % 2 ? -amplitude : amplitude) * settings_.shakeAffect),
                settings_.shakeTime / kSwings));
        }
        if (&view == &views_[1])
            shakeSequence.OnComplete([role = role_] {
                if (role) role->RemoveBuff(BuffID::HurtShake);
            });
    }
}

void EyeStates::StartLastArrow() {
    EventCenter::Dispatch(ConstKey::LastArrow);
    for (View& view : views_) view.camera->object->SetActive(false);
}
void EyeStates::StopLastArrow() {
    for (View& view : views_)
        if (view.camera) view.camera->object->SetActive(true);
}

void EyeStates::StartMoveFireAnim() {
    StopMoveFireAnim();
    for (View& view : views_)
        view.swayTween =
            TweenLocalRotation(view.camera->transform, FromEuler({-0.6f, -0.6f, 0}), 0.6f).Loops(-1, true);
}
void EyeStates::StopMoveFireAnim() {
    for (View& view : views_) {
        if (view.swayTween && view.camera) view.camera->transform->SetLocalRotation(kIdentity);
        view.swayTween.Kill();
    }
}

} // namespace game
