#include "game/campaign/aim/DragAim.h"

#include <cmath>

#include "engine/frame/Time.h"
#include "engine/input/Density.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/aim/FireControls.h"
#include "game/campaign/arms/FieldGun.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/player/Player.h"
#include "game/player/PlayerSetting.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/world/animals/AIBase.h"

namespace game {

namespace {

Ref<Role> HunterRole() {
    return Player::player->role;
}

// Parses limits like "-60_60". An empty text means that the hunter can't turn that way.
Vector2 ParseLimits(const std::string& text) {
    std::vector<float> minAndMax = text.empty() ? std::vector<float>() : Util::ToFloatArray(text, '_');
    minAndMax.resize(2);
    return {minAndMax[0], minAndMax[1]};
}

float DragSensitivity() {
    return static_cast<float>(PlayerSetting::playerSetting->sensitivity) * 3.75f + 0.1f;
}

// Returns the stability of the gun. 1 = as stable as with all upgrades.
float RelativeStability(const GunBase& gun) {
    // The parts of a `FieldGun` can be better than those in `WeaponInfo`.
    const auto* fieldGun = dynamic_cast<const FieldGun*>(&gun);
    const float maxStability = gun.WeaponInfo.MaxProperties().stability,
                currentStability = fieldGun ? fieldGun->GetStability() : gun.WeaponInfo.GetStability();
    return maxStability > 0 ? Clamp01(currentStability / maxStability) : 0;
}

float WrapTo180(float degrees) {
    return std::remainder(degrees, 360.f);
}

} // namespace

DragAim::DragAim() {
    EventCenter::GetEvent(ConstKey::Event_Hunt_CanUseSlider)->Register(this, &DragAim::OnControlChanged);
    GamePlay::Instance()->OnGameUpdate.Add(this, &DragAim::TurnTowardsAim);
}

DragAim::~DragAim() {
    shakeTween_.Kill();
}

// ---- The node's view ----

void DragAim::OnNextEvent(const NodeInfo*, const NodeInfo& node) {
    yawLimitsText_ = node.playerInfo.horLimit;
    pitchLimitsText_ = node.playerInfo.verLimit;
}

void DragAim::SetReferenceLine(Vector3 degrees) {
    SetReferenceLine(degrees, ParseLimits(yawLimitsText_), ParseLimits(pitchLimitsText_));
}

void DragAim::SetReferenceLine(Vector3 degrees, Vector2 yawLimits, Vector2 pitchLimits) {
    referenceLine = {degrees.x, degrees.y};
    xlimit = pitchLimits;
    ylimit = yawLimits;
    addAngle = Vector2(0);
    isTurning_ = false;
}

void DragAim::SetAddAngleX(float pitch) {
    addAngle.x = glm::clamp(pitch, xlimit.x, xlimit.y);
}
void DragAim::SetAddAngleY(float yaw) {
    addAngle.y = glm::clamp(yaw, ylimit.x, ylimit.y);
}

// ---- A drag ----

void DragAim::RotateRole(Vector3 drag) {
    constexpr float kReferenceDpi = 96, kReferenceFov = 45;
    if (!canBeControl || !HunterRole()) return;
    if (const float dpi = DotsPerInch(); dpi > 0) drag *= kReferenceDpi / dpi;
    TurnByDrag(Vector2(drag),
               HunterRole()->camera->environCamera->cameraFov / kReferenceFov * 0.1f * DragSensitivity());
}

void DragAim::RotateRoleNotdpi(Vector3 drag, float sensitivity) {
    if (!canBeControl || !HunterRole()) return;
    const float fov = HunterRole()->camera->playerCamera->cameraFov;
    TurnByDrag(Vector2(drag), (sensitivity * 3.75f + 0.1f) * ((55 - fov) * -0.005f + 0.1f));
}

void DragAim::TurnByDrag(Vector2 drag, float halfDegreesPerPixel) {
    if (!std::exchange(hasViewControl_, true)) TakeViewControl();
    SetAddAngleX(addAngle.x - 2 * halfDegreesPerPixel * drag.y);
    SetAddAngleY(addAngle.y + 2 * halfDegreesPerPixel * drag.x);
    if (auto gun = std::dynamic_pointer_cast<FieldGun>(HunterRole()->gun))
        gun->SetMixStateParameter({drag.x, -drag.y});
    isTurning_ = true;
}

void DragAim::TakeViewControl() {
    EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, false, true);
    Transform& cameraTransform = *HunterRole()->camera->environCamera->transform;
    const Vector3 viewAngles = ToEuler(cameraTransform.Rotation());
    cameraTransform.SetLocalRotation(kIdentity);
    SetAddAngleX(WrapTo180(viewAngles.x - referenceLine.x));
    SetAddAngleY(WrapTo180(viewAngles.y - referenceLine.y));
    SertPlayerRotate();
}

Quaternion DragAim::AimRotation() const {
    const Vector3 sway = (cameraShakeTools ? cameraShakeTools->currentAngle() : Vector3(0)) + shakeAngles_;
    return FromEuler({sway.x + referenceLine.x + addAngle.x, sway.y + referenceLine.y + addAngle.y, 0});
}

void DragAim::SertPlayerRotate() {
    if (HunterRole()) HunterRole()->transform->SetLocalRotation(AimRotation());
}

// Turns the hunter towards the wanted direction, by half of the remaining angle in each 1/60 of a second.
void DragAim::TurnTowardsAim() {
    const Ref<Role> hunter = HunterRole();
    if (!hunter) return;
    if (lastHeldGun_.lock() != hunter->gun) {
        lastHeldGun_ = hunter->gun;
        FireControls::ShowFor(hunter->gun);
    }
    if (!isTurning_ && !shakeTween_) return;
    constexpr float kTolerance = 0.01f; // degrees
    Transform& hunterTransform = *hunter->transform;
    const Quaternion aimRotation = AimRotation();
    hunterTransform.SetLocalRotation(
        Nlerp(hunterTransform.LocalRotation(), aimRotation, 1 - std::exp2(-60 * Time::realDt)));
    if (Angle(hunterTransform.LocalRotation(), aimRotation) > kTolerance) return;
    hunterTransform.SetLocalRotation(aimRotation);
    isTurning_ = false;
}

RoutineHandle DragAim::AimToPoint(Vector3 point, float seconds) {
    if (!std::exchange(hasViewControl_, true)) TakeViewControl();
    isTurning_ = false;
    return StartOnRoot(game::AimToPoint(HunterRole(), point, seconds));
}

void DragAim::OnControlChanged(bool canControl) {
    if (canControl) return FireControls::ShowFor(lastHeldGun_.lock()); // the HUD is open by now
    StopPlayerShake();
    if (std::exchange(hasViewControl_, false))
        EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, true, true);
}

void DragAim::SwitchTarget(Ref<IRole> newTarget) {
    if (OnTargetChanged) OnTargetChanged(newTarget);
    target = newTarget;
}

// ---- Sway ----

void DragAim::PlayerShake() {
    const Ref<Role> hunter = HunterRole();
    if (!hunter || !hunter->gun) return;
    StopPlayerShake();
    cameraShakeTools = std::make_unique<CameraShakeTools>(hunter->transform);
    cameraShakeTools->PlayShake((1 - RelativeStability(*hunter->gun)) * 0.7f, 0.2f);
}

void DragAim::StopPlayerShake() {
    if (cameraShakeTools) cameraShakeTools->StopPlayShake();
    cameraShakeTools = nullptr;
}

void DragAim::ShakeRole(float seconds) {
    constexpr float kMaxDegrees = 5, kOscillations = 10;
    shakeTween_.Kill();
    shakeTween_ = TweenBetween(nullptr, 0.f, 1.f, seconds, [this](float progress) {
                      const float amplitude = kMaxDegrees * (1 - progress),
                                  phase = progress * kOscillations * 2 * 3.14159265f;
                      shakeAngles_ = {amplitude * std::sin(phase), amplitude * std::sin(phase * 0.7f), 0};
                      isTurning_ = true;
                  }).Eased(Ease::Linear);
}

// ---- The battle ----

void DragAim::OnRestart(const LevelInfo& level) {
    BattlePlayerCtrl::OnRestart(level);
    StopPlayerShake();
    addAngle = Vector2(0);
    if (HunterRole()) HunterRole()->InitBirthProperty();
    if (auto* clock = Battle().clock) clock->UnFreezeEnvironment();
}

// If the hunter has died, plays the sounds of their death and freezes everybody.
void DragAim::OnTaskResult(bool isWon) {
    BattlePlayerCtrl::OnTaskResult(isWon);
    const Ref<Role> hunter = HunterRole();
    if (!hunter || !hunter->isDead()) return;
    PlayUISound("boliposui");
    After(0.5f, engine::Clock::Scaled, [] { PlayUISound("nansi1"); });
    if (auto gun = std::dynamic_pointer_cast<FieldGun>(hunter->gun)) gun->PlayDead(true);
    hunter->camera->FovForwardHunt(0.2f, hunter->camera->environCamera->normalFov, false);
    if (auto* roster = Battle().animals)
        for (const Ref<AIBase>& ai : roster->CurrentNodeAIs)
            if (ai && ai->AiCtrl) ai->AiCtrl->Freeze(true);
}

void DragAim::OnExit(OutGameStation exitReason) {
    StopPlayerShake();
    shakeTween_.Kill();
    BattlePlayerCtrl::OnExit(exitReason);
    if (auto* clock = Battle().clock) clock->UnFreezeEnvironment();
}

} // namespace game
