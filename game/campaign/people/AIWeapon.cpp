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

static Ref<AudioPlayer> Sound(const char* name, bool loop = false) {
    return AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Battle_Effect, name, loop);
}

// ---- Visible effects ----

static void Flash(EffectName name, const Transform& muzzle, bool movesWithIt) {
    auto* effects = Battle().effects;
    if (!effects) return;
    auto flash = movesWithIt ? effects->Play(name, muzzle.Position(), Vector3(0), muzzle.object)
                             : effects->Play(name, muzzle.Position());
    if (!flash) return;
    flash->effect->transform->SetForward(muzzle.Forward());
    flash->SetDispear(true);
}

static void Fly(Vector3 from, Vector3 direction, float speed, float seconds) {
    auto* effects = Battle().effects;
    if (effects) effects->Fly(EffectName::Zidan_NPC, from, Normalized(direction), speed, seconds);
}

static Vector3 Place(const Opponent& target) {
    const Ref<AITransform> view = target.ai ? target.ai->view() : nullptr;
    if (target.hunter) return target.hunter->view()->Position();
    return view ? view->transform->Position() : Vector3(0);
}

static Vector3 HeadOf(const Opponent& target) {
    if (target.hunter) return target.hunter->GetHeadPoint()->Position();
    const Ref<AITransform> view = target.ai->view();
    return view->HeadPoint ? view->HeadPoint->Position() : view->transform->Position() + 1.8f * kUp;
}

// ---- Firing ----

void AIWeapon::Shoot(const Transform& from) {
    if (gunPos) Flash(EffectName::AiShotSmoke, *gunPos, false);
    Fly(from.Position(), from.Forward(), bulletSpeed(), 2);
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
    const bool isSeen = target.hunter || target.ai->view();
    const Vector3 from = (bulletPos ? bulletPos : gunPos)->Position();
    const Vector3 aim = isSeen ? HeadOf(target) : from + gunPos->Forward();
    const float seconds =
        isSeen ? glm::distance(transform->Position(), Place(target)) / bulletSpeed() + 0.3f : 2;

    if (Type == AIWeaponType::Pistol)
        Flash(EffectName::Muzzle_NPC_Pistol, *gunPos, false);
    else if (Type == AIWeaponType::AK47)
        Flash(EffectName::Muzzle_NPC_AK, *gunPos, true);
    else
        Flash(EffectName::AiShotSmoke, *gunPos, false);
    const auto off = [] { return Random::Float(-1, 1); };
    Fly(from, aim + Vector3(off(), off(), off()) - from, bulletSpeed(), seconds);

    if (Type == AIWeaponType::AK47 && AIWeaponAK47FireAudio::readFireAudioCount() <= 4) {
        Sound("AK47_sound");
        AIWeaponAK47FireAudio::AddFireAudioCount();
    } else if (Type == AIWeaponType::Pistol) {
        Sound("Pistol_sound");
    } else if (Type == AIWeaponType::SniperGun01) {
        Sound("AWM_sound");
    }
}

void AIWeapon::StartFire() {
    if (Type != AIWeaponType::Gatling) return;
    const Ref<AudioPlayer> start = Sound("Gatling_start");
    loop_.Cancel();
    loop_ = After(start ? start->audioSource->Seconds() : 0, engine::Clock::Scaled,
                  [this] { GatlingAudioPlayer = Sound("Gatling_loop", true); });
}

void AIWeapon::EndFire() {
    if (Type != AIWeaponType::Gatling) return;
    loop_.Cancel();
    if (Ref<AudioPlayer> loop = std::exchange(GatlingAudioPlayer, nullptr))
        AudioManager::Instance().OnPlayEnd(loop);
    Sound("Gatling_end");
}

// ---- The beam ----

constexpr Vector3 kBreast{0, 1.5f, 0};

void AISniperWeapon::ShowLine(bool show) {
    if (lineRenderer) lineRenderer->SetEnabled(show);
}

void AISniperWeapon::Aim(const Opponent& target) {
    if (!lineRenderer || !target) return;
    ShowLine(true);
    const Vector3 from = lineRenderer->transform->Position();
    lineRenderer->points.resize(2, from);
    lineRenderer->points[0] = from;
    lineRenderer->points[1] += 0.3f * (Place(target) + kBreast - lineRenderer->points[1]);
}

void AISniperWeapon::SeekTarget(const Opponent& target) {
    constexpr float kSeconds = 20, kStrength = 0.5f;
    if (!lineRenderer || !target) return;
    ShowLine(true);
    tween_.Kill();
    const auto sway = [this, target, angle = Random::Float(0, 360)](float passed) {
        if (!target) return StopSeek();
        const float much = kStrength * (1 - passed / kSeconds) * std::sin(glm::radians(180 * passed));
        const Vector3 off(much * std::cos(glm::radians(angle + 90 * std::floor(passed))),
                          much * std::sin(glm::radians(angle + 90 * std::floor(passed))), 0);
        lineRenderer->points = {lineRenderer->transform->Position(), Place(target) + kBreast + off};
    };
    tween_ = TweenBetween(this, 0.0f, kSeconds, kSeconds, sway).Eased(Ease::Linear);
}

void AISniperWeapon::StopSeek() {
    tween_.Kill();
    ShowLine(false);
}
void AISniperWeapon::StopAim() {
    ShowLine(false);
}

// ---- Volume ----

int AIWeaponAK47FireAudio::readFireAudioCount() {
    constexpr double kEach = 0.1;
    if (Time::time < since_) since_ = 0; // game time has started over, as between two tests
    const double passed = std::floor((Time::time - since_) / kEach);
    since_ += passed * kEach;
    return count_ = std::max(0, count_ - static_cast<int>(std::min(passed, 1e6)));
}

void AIWeaponAK47FireAudio::AddFireAudioCount() {
    readFireAudioCount();
    ++count_;
}

} // namespace game
