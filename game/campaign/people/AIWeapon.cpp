#include "game/campaign/people/AIWeapon.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "game/battle/BattleController.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/world/animals/AITransform.h"

namespace game {

REGISTER_COMPONENT(AIWeapon)
REGISTER_COMPONENT(CloseWeapon)
REGISTER_COMPONENT(AIPoliceBat)
REGISTER_COMPONENT(AISniperWeapon)

static Ref<AudioPlayer> PlayWeaponSound(const char* name, bool isLooping = false) {
    return AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Battle_Effect, name, isLooping);
}

// ---- Visible effects ----

static void ShowMuzzleFlash(EffectName name, const Transform& muzzle, bool isAttachedToMuzzle) {
    auto* effects = Battle().effects;
    if (!effects) return;
    auto flash = isAttachedToMuzzle ? effects->Play(name, muzzle.Position(), Vector3(0), muzzle.object)
                                    : effects->Play(name, muzzle.Position());
    if (!flash) return;
    flash->effect->transform->SetForward(muzzle.Forward());
    flash->SetDispear(true);
}

static void ShowBullet(Vector3 start, Vector3 direction, float speed, float flightSeconds) {
    auto* effects = Battle().effects;
    if (effects) effects->Fly(EffectName::Zidan_NPC, start, Normalized(direction), speed, flightSeconds);
}

static Vector3 TargetPosition(const Opponent& target) {
    const Ref<AITransform> view = target.ai ? target.ai->view() : nullptr;
    if (target.hunter) return target.hunter->view()->Position();
    return view ? view->transform->Position() : Vector3(0);
}

static Vector3 HeadPosition(const Opponent& target) {
    if (target.hunter) return target.hunter->GetHeadPoint()->Position();
    const Ref<AITransform> view = target.ai->view();
    return view->HeadPoint ? view->HeadPoint->Position() : view->transform->Position() + 1.8f * kUp;
}

// ---- Firing ----

void AIWeapon::Shoot(const Transform& bulletStart) {
    if (gunPos) ShowMuzzleFlash(EffectName::AiShotSmoke, *gunPos, false);
    ShowBullet(bulletStart.Position(), bulletStart.Forward(), bulletSpeed(), 2);
}

void AIWeapon::Fire() {
    if (gunPos) Shoot(bulletPos ? *bulletPos : *gunPos);
}
void AISniperWeapon::Fire() {
    if (gunPos) Shoot(*gunPos);
}

void AIWeapon::Fire(const HumanBase& shooter) {
    const AiController* ctrl = shooter.Ctrl();
    const Opponent target = ctrl && ctrl->FightingCtrl ? ctrl->FightingCtrl->Target() : Opponent();
    if (!target || !gunPos) return;
    const bool hasTargetPosition = target.hunter || target.ai->view();
    const Vector3 bulletStart = (bulletPos ? bulletPos : gunPos)->Position();
    const Vector3 aimPoint = hasTargetPosition ? HeadPosition(target) : bulletStart + gunPos->Forward();
    const float flightSeconds =
        hasTargetPosition
            ? glm::distance(transform->Position(), TargetPosition(target)) / bulletSpeed() + 0.3f
            : 2;

    if (Type == AIWeaponType::Pistol)
        ShowMuzzleFlash(EffectName::Muzzle_NPC_Pistol, *gunPos, false);
    else if (Type == AIWeaponType::AK47)
        ShowMuzzleFlash(EffectName::Muzzle_NPC_AK, *gunPos, true);
    else
        ShowMuzzleFlash(EffectName::AiShotSmoke, *gunPos, false);
    const auto randomOffset = [] { return Random::Float(-1, 1); };
    ShowBullet(bulletStart, aimPoint + Vector3(randomOffset(), randomOffset(), randomOffset()) - bulletStart,
               bulletSpeed(), flightSeconds);

    if (Type == AIWeaponType::AK47 && AIWeaponAK47FireAudio::readFireAudioCount() <= 4) {
        PlayWeaponSound("AK47_sound");
        AIWeaponAK47FireAudio::AddFireAudioCount();
    } else if (Type == AIWeaponType::Pistol) {
        PlayWeaponSound("Pistol_sound");
    } else if (Type == AIWeaponType::SniperGun01) {
        PlayWeaponSound("AWM_sound");
    }
}

void AIWeapon::StartFire() {
    if (Type != AIWeaponType::Gatling) return;
    const Ref<AudioPlayer> startSound = PlayWeaponSound("Gatling_start");
    pendingLoopSound_.Cancel();
    pendingLoopSound_ = After(startSound ? startSound->audioSource->Seconds() : 0, engine::Clock::Scaled,
                              [this] { GatlingAudioPlayer = PlayWeaponSound("Gatling_loop", true); });
}

void AIWeapon::EndFire() {
    if (Type != AIWeaponType::Gatling) return;
    pendingLoopSound_.Cancel();
    if (Ref<AudioPlayer> loopSound = std::exchange(GatlingAudioPlayer, nullptr))
        AudioManager::Instance().OnPlayEnd(loopSound);
    PlayWeaponSound("Gatling_end");
}

// ---- The beam ----

constexpr Vector3 kBreastOffset{0, 1.5f, 0};

void AISniperWeapon::SetBeamVisible(bool isVisible) {
    if (lineRenderer) lineRenderer->SetEnabled(isVisible);
}

void AISniperWeapon::Aim(const Opponent& target) {
    if (!lineRenderer || !target) return;
    SetBeamVisible(true);
    const Vector3 beamStart = lineRenderer->transform->Position();
    lineRenderer->points.resize(2, beamStart);
    lineRenderer->points[0] = beamStart;
    lineRenderer->points[1] += 0.3f * (TargetPosition(target) + kBreastOffset - lineRenderer->points[1]);
}

void AISniperWeapon::SeekTarget(const Opponent& target) {
    constexpr float kSwaySeconds = 20, kMaxSway = 0.5f;
    if (!lineRenderer || !target) return;
    SetBeamVisible(true);
    beamSwayTween_.Kill();
    const auto swayBeam = [this, target, startAngle = Random::Float(0, 360)](float elapsedSeconds) {
        if (!target) return StopSeek();
        const float amplitude =
            kMaxSway * (1 - elapsedSeconds / kSwaySeconds) * std::sin(glm::radians(180 * elapsedSeconds));
        const Vector3 swayOffset(
            amplitude * std::cos(glm::radians(startAngle + 90 * std::floor(elapsedSeconds))),
            amplitude * std::sin(glm::radians(startAngle + 90 * std::floor(elapsedSeconds))), 0);
        lineRenderer->points = {lineRenderer->transform->Position(),
                                TargetPosition(target) + kBreastOffset + swayOffset};
    };
    beamSwayTween_ = TweenBetween(this, 0.0f, kSwaySeconds, kSwaySeconds, swayBeam).Eased(Ease::Linear);
}

void AISniperWeapon::StopSeek() {
    beamSwayTween_.Kill();
    SetBeamVisible(false);
}
void AISniperWeapon::StopAim() {
    SetBeamVisible(false);
}

// ---- Volume ----

int AIWeaponAK47FireAudio::readFireAudioCount() {
    constexpr double kSecondsPerDecrease = 0.1;
    // The game time starts over between two tests.
    if (Time::time < lastDecreaseTime_) lastDecreaseTime_ = 0;
    const double decreaseCount = std::floor((Time::time - lastDecreaseTime_) / kSecondsPerDecrease);
    lastDecreaseTime_ += decreaseCount * kSecondsPerDecrease;
    return recentShotCount_ = std::max(0, recentShotCount_ - static_cast<int>(std::min(decreaseCount, 1e6)));
}

void AIWeaponAK47FireAudio::AddFireAudioCount() {
    readFireAudioCount();
    ++recentShotCount_;
}

} // namespace game
