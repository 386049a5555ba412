#include "game/duel/hunter/Hunter.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/program/Reach.h"
#include "engine/services/Screen.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/Kept.h"
#include "game/core/EventCenter.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/player/Player.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"

namespace game {

namespace {

constexpr int kFingerId = Input::kFirstScriptFinger + 1; // not used by other script steps
constexpr Vector2 kThumbPosition{560, -190}; // where the thumb rests, relative to the canvas' centre
constexpr float kStandingSpeed = 0.25f;      // metres per second; slower animals count as standing
constexpr float kMaxScopeWait = 5;           // longest wait for the scope, in seconds

Ref<Role> PlayersRole() {
    return Player::player ? Player::player->role : nullptr;
}

// Returns the first living animal, which the view follows, or null.
Ref<AIBase> CurrentPrey() {
    auto* roster = Battle().animals;
    if (roster)
        for (const Ref<AIBase>& animal : roster->CurrentNodeAIs)
            if (animal && !animal->isDead() && animal->aiView) return animal;
    return nullptr;
}

Vector3 PartPosition(const AIBase& animal, E_BodyPort part) {
    const HuntAITransform& animalView = *animal.aiView;
    for (const Ref<HuntAnimalPart>& organ : animalView.AnimalParts)
        if (organ && organ->PartType == part && part != E_BodyPort::Body) return organ->transform->Position();
    return (animalView.ChestPoint ? *animalView.ChestPoint : *animalView.transform).Position();
}

// Watches a part of an animal: where it is on the screen, and where it will be when a bullet arrives.
class TrackedPart {
  public:
    TrackedPart(Ref<AIBase> animal, E_BodyPort part)
        : animal_(animal), part_(part), lastPosition_(PartPosition(*animal, part)) {}

    bool IsGone() const { return !animal_ || !animal_->aiView || animal_->isDead(); }
    void UpdatePosition() {
        Vector3 position = PartPosition(*animal_, part_);
        if (Time::dt > 0)
            velocity_ += ((position - lastPosition_) / Time::dt - velocity_) * std::min(1.0f, 6 * Time::dt);
        lastPosition_ = position;
    }
    float Speed() const { return glm::length(velocity_); }
    Vector2 ScreenPosition(const Role& role, float leadFactor) const {
        const Camera& camera = *role.camera->environCamera->camera;
        float flightSeconds =
            glm::distance(camera.transform->Position(), lastPosition_) / role.HuntRifle()->HuntBullet->Speed;
        Vector2 pixels = camera.WorldToScreen(lastPosition_ + velocity_ * (flightSeconds * leadFactor));
        Vector2 screenSize(Screen::Width(), Screen::Height());
        return (pixels - screenSize * 0.5f) * (RootCanvas::Height / screenSize.y);
    }

  private:
    Ref<AIBase> animal_;
    E_BodyPort part_;
    Vector3 lastPosition_, velocity_{0};
};

} // namespace

std::string Hunter::WhyItCantAim() {
    auto* playerCtrl = Battle().player;
    Ref<Role> role = PlayersRole();
    const auto rifle = role ? role->HuntRifle() : nullptr;
    if (!playerCtrl || !rifle || !rifle->HuntBullet) return "there is no hunt";
    if (!Hunt().IsPlayerRound || !playerCtrl->canBeControl) return "it isn't the player's turn";
    if (rifle->IsBulletFly || role->ContainBuff(BuffID::HuntGunFire)) return "a bullet flies";
    if (role->ContainBuff(BuffID::GunCloseAim) || role->ContainBuff(BuffID::GunInterval))
        return "the rifle isn't ready";
    if (rifle->currentBulletCount <= 0) return "the magazine is empty";
    return CurrentPrey() ? "" : "no animal lives here";
}

Routine Hunter::Shoot(E_BodyPort part) {
    if (!WhyItCantAim().empty()) co_return;
    TrackedPart target(CurrentPrey(), part);
    const float lookSeconds = nature_.reaction + Random::Float(0.3f, 1.5f); // to look around first
    for (float waitedSeconds = 0; waitedSeconds < nature_.longestWait; waitedSeconds += Time::realDt) {
        co_await NextFrame();
        if (target.IsGone() || !WhyItCantAim().empty()) co_return;
        target.UpdatePosition();
        if (waitedSeconds > lookSeconds && target.Speed() < kStandingSpeed) break;
    }

    const Ref<Role> role = PlayersRole();
    HunterNature adaptedNature =
        AdaptToScope(role->HuntRifle()->HunterWeaponInfo.hunterWeaponData->openTime, nature_);
    adaptedNature.longestAim = std::min(adaptedNature.longestAim, aimTimeLimit_);
    adaptedNature.steadyTime = std::min(adaptedNature.steadyTime, aimTimeLimit_ / 10);
    const Vector2 touchStart = kThumbPosition + Vector2(Random::Float(-60, 60), Random::Float(-40, 40));
    Input::Touch(kFingerId, TouchPhase::Began, touchStart);
    for (float waitedSeconds = 0; waitedSeconds < kMaxScopeWait && role && !role->ContainBuff(BuffID::GunAim);
         waitedSeconds += Time::realDt) {
        co_await NextFrame();
        if (!target.IsGone()) target.UpdatePosition();
    }

    if (kind_ == HunterKind::Blind) co_await RealSeconds(1);

    // The crosshair moves farther than the finger, by this factor.
    const float crosshairPerFinger = kCrosshairSpeed;
    const float leadFactor = nature_.lead + nature_.leadError * Random::Float(-1, 1);
    Hand hand(adaptedNature);
    Vector2 fingerPosition = touchStart + fingerSlide_;
    if (fingerPosition != touchStart) {
        Input::Touch(kFingerId, TouchPhase::Moved, fingerPosition);
        co_await RealSeconds(0.2f);
    }
    while (kind_ != HunterKind::Blind && role && role->ContainBuff(BuffID::GunAim) && !target.IsGone() &&
           !hand.HasLifted()) {
        target.UpdatePosition();
        fingerPosition = touchStart + hand.Follow(Time::realDt, target.ScreenPosition(*role, leadFactor)) /
                                          crosshairPerFinger;
        Input::Touch(kFingerId, TouchPhase::Moved, fingerPosition);
        co_await NextFrame();
    }
    Input::Touch(kFingerId, TouchPhase::Ended, fingerPosition);
    co_await NextFrame();
    co_await NextFrame();
    co_await Until([role] { return !role || !role->ContainBuff(BuffID::HuntGunFire); });
}

// Better hunters try the harder parts more often.
E_BodyPort Hunter::ChoosePart() const {
    const int roll = Random::Int(0, 100);
    if (kind_ == HunterKind::HeartSeeker) return E_BodyPort::Heart;
    if (kind_ == HunterKind::Beginner || roll >= skill_)
        return Random::Int(0, 2) ? E_BodyPort::Lung : E_BodyPort::Body;
    return roll < skill_ / 5 ? E_BodyPort::Brain : E_BodyPort::Heart;
}

Routine Hunter::TakeTurns() {
    auto* resultEvent = EventCenter::GetEvent(ConstKey::Event_BattleResult);
    auto isMatchOver = std::make_shared<bool>(false);
    const int listenerID = resultEvent->Register([isMatchOver](bool, int) { *isMatchOver = true; });
    // In the tutorial, `Event_BattleResult` comes only after the player has closed the result panel. So the
    // loop ends as soon as that panel is open.
    const bool isTutorial = !Hunt().HunterRobot;
    while (!*isMatchOver && !(isTutorial && !VisibleObjects("BattleEndPanel").empty())) {
        co_await Shoot(ChoosePart());
        co_await NextFrame();
    }
    resultEvent->Unregister(listenerID);
}

} // namespace game
