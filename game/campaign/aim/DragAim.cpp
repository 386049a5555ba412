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

Ref<Role> Hunter() {
    return Player::player->role;
}

// Parses limits like "-60_60". An empty text means that the hunter can't turn that way.
Vector2 Limits(const std::string& text) {
    std::vector<float> ends = text.empty() ? std::vector<float>() : Util::ToFloatArray(text, '_');
    ends.resize(2);
    return {ends[0], ends[1]};
}

float Sensitivity() {
    return static_cast<float>(PlayerSetting::playerSetting->sensitivity) * 3.75f + 0.1f;
}

// Returns the stability of the gun. 1 = as stable as with all upgrades.
float Steadiness(const GunBase& gun) {
    // The parts of a `FieldGun` can be better than those in `WeaponInfo`.
    const auto* field = dynamic_cast<const FieldGun*>(&gun);
    const float highest = gun.WeaponInfo.MaxProperties().stability,
                current = field ? field->GetStability() : gun.WeaponInfo.GetStability();
    return highest > 0 ? Clamp01(current / highest) : 0;
}

float Signed(float degrees) {
    return std::remainder(degrees, 360.f);
}

} // namespace

DragAim::DragAim() {
    EventCenter::GetEvent(ConstKey::Event_Hunt_CanUseSlider)->Register(this, &DragAim::OnControl);
    GamePlay::Instance()->OnGameUpdate.Add(this, &DragAim::Follow);
}

DragAim::~DragAim() {
    shake_.Kill();
}

// ---- The node's view ----

void DragAim::OnNextEvent(const NodeInfo*, const NodeInfo& node) {
    horLimit_ = node.playerInfo.horLimit;
    verLimit_ = node.playerInfo.verLimit;
}

void DragAim::SetReferenceLine(Vector3 degrees) {
    SetReferenceLine(degrees, Limits(horLimit_), Limits(verLimit_));
}

void DragAim::SetReferenceLine(Vector3 degrees, Vector2 yaw, Vector2 pitch) {
    referenceLine = {degrees.x, degrees.y};
    xlimit = pitch;
    ylimit = yaw;
    addAngle = Vector2(0);
    turns_ = false;
}

void DragAim::SetAddAngleX(float pitch) {
    addAngle.x = glm::clamp(pitch, xlimit.x, xlimit.y);
}
void DragAim::SetAddAngleY(float yaw) {
    addAngle.y = glm::clamp(yaw, ylimit.x, ylimit.y);
}

// ---- A drag ----

void DragAim::RotateRole(Vector3 drag) {
    constexpr float kUsual = 96, kWide = 45; // dots per inch; degrees
    if (!canBeControl || !Hunter()) return;
    if (const float dots = DotsPerInch(); dots > 0) drag *= kUsual / dots;
    Turn(Vector2(drag), Hunter()->camera->environCamera->cameraFov / kWide * 0.1f * Sensitivity());
}

void DragAim::RotateRoleNotdpi(Vector3 drag, float sensitivity) {
    if (!canBeControl || !Hunter()) return;
    const float fov = Hunter()->camera->playerCamera->cameraFov;
    Turn(Vector2(drag), (sensitivity * 3.75f + 0.1f) * ((55 - fov) * -0.005f + 0.1f));
}

void DragAim::Turn(Vector2 drag, float speed) {
    if (!std::exchange(tookOver_, true)) TakeOver();
    SetAddAngleX(addAngle.x - 2 * speed * drag.y);
    SetAddAngleY(addAngle.y + 2 * speed * drag.x);
    if (auto gun = std::dynamic_pointer_cast<FieldGun>(Hunter()->gun))
        gun->SetMixStateParameter({drag.x, -drag.y});
    turns_ = true;
}

void DragAim::TakeOver() {
    EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, false, true);
    Transform& eye = *Hunter()->camera->environCamera->transform;
    const Vector3 look = ToEuler(eye.Rotation());
    eye.SetLocalRotation(kIdentity);
    SetAddAngleX(Signed(look.x - referenceLine.x));
    SetAddAngleY(Signed(look.y - referenceLine.y));
    SertPlayerRotate();
}

Quaternion DragAim::Wanted() const {
    const Vector3 sway = (cameraShakeTools ? cameraShakeTools->currentAngle() : Vector3(0)) + shaken_;
    return FromEuler({sway.x + referenceLine.x + addAngle.x, sway.y + referenceLine.y + addAngle.y, 0});
}

void DragAim::SertPlayerRotate() {
    if (Hunter()) Hunter()->transform->SetLocalRotation(Wanted());
}

// Turns the hunter towards the wanted direction, by half of the remaining angle in each 1/60 of a second.
void DragAim::Follow() {
    const Ref<Role> hunter = Hunter();
    if (!hunter) return;
    if (gun_.lock() != hunter->gun) {
        gun_ = hunter->gun;
        FireControls::ShowFor(hunter->gun);
    }
    if (!turns_ && !shake_) return;
    constexpr float kThere = 0.01f; // degrees
    Transform& view = *hunter->transform;
    const Quaternion wanted = Wanted();
    view.SetLocalRotation(Nlerp(view.LocalRotation(), wanted, 1 - std::exp2(-60 * Time::realDt)));
    if (Angle(view.LocalRotation(), wanted) > kThere) return;
    view.SetLocalRotation(wanted);
    turns_ = false;
}

RoutineHandle DragAim::AimToPoint(Vector3 point, float seconds) {
    if (!std::exchange(tookOver_, true)) TakeOver();
    turns_ = false;
    return StartOnRoot(game::AimToPoint(Hunter(), point, seconds));
}

void DragAim::OnControl(bool can) {
    if (can) return FireControls::ShowFor(gun_.lock()); // the HUD is open by now
    StopPlayerShake();
    if (std::exchange(tookOver_, false))
        EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, true, true);
}

void DragAim::SwitchTarget(Ref<IRole> role) {
    if (OnTargetChanged) OnTargetChanged(role);
    target = role;
}

// ---- Sway ----

void DragAim::PlayerShake() {
    const Ref<Role> hunter = Hunter();
    if (!hunter || !hunter->gun) return;
    StopPlayerShake();
    cameraShakeTools = std::make_unique<CameraShakeTools>(hunter->transform);
    cameraShakeTools->PlayShake((1 - Steadiness(*hunter->gun)) * 0.7f, 0.2f);
}

void DragAim::StopPlayerShake() {
    if (cameraShakeTools) cameraShakeTools->StopPlayShake();
    cameraShakeTools = nullptr;
}

void DragAim::ShakeRole(float seconds) {
    constexpr float kDegrees = 5, kTimes = 10;
    shake_.Kill();
    shake_ = TweenBetween(nullptr, 0.f, 1.f, seconds, [this](float progress) {
                 const float left = kDegrees * (1 - progress), turn = progress * kTimes * 2 * 3.14159265f;
                 shaken_ = {left * std::sin(turn), left * std::sin(turn * 0.7f), 0};
                 turns_ = true;
             }).Eased(Ease::Linear);
}

// ---- The battle ----

void DragAim::OnRestart(const LevelInfo& level) {
    BattlePlayerCtrl::OnRestart(level);
    StopPlayerShake();
    addAngle = Vector2(0);
    if (Hunter()) Hunter()->InitBirthProperty();
    if (auto* clock = Battle().clock) clock->UnFreezeEnvironment();
}

// If the hunter has died, plays the sounds of their death and freezes everybody.
void DragAim::OnTaskResult(bool result) {
    BattlePlayerCtrl::OnTaskResult(result);
    const Ref<Role> hunter = Hunter();
    if (!hunter || !hunter->isDead()) return;
    PlayUISound("boliposui");
    After(0.5f, engine::Clock::Scaled, [] { PlayUISound("nansi1"); });
    if (auto gun = std::dynamic_pointer_cast<FieldGun>(hunter->gun)) gun->PlayDead(true);
    hunter->camera->FovForwardHunt(0.2f, hunter->camera->environCamera->normalFov, false);
    if (auto* roster = Battle().animals)
        for (const Ref<AIBase>& ai : roster->CurrentNodeAIs)
            if (ai && ai->AiCtrl) ai->AiCtrl->Freeze(true);
}

void DragAim::OnExit(OutGameStation station) {
    StopPlayerShake();
    shake_.Kill();
    BattlePlayerCtrl::OnExit(station);
    if (auto* clock = Battle().clock) clock->UnFreezeEnvironment();
}

} // namespace game
