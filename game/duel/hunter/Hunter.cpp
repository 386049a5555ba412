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

constexpr int kFinger = Input::kFirstScriptFinger + 1; // not used by other script steps
constexpr Vector2 kThumb{560, -190}; // where the thumb rests, relative to the canvas' centre
constexpr float kStanding = 0.25f;   // metres per second; slower animals count as standing
constexpr float kScopeOpens = 5;     // longest wait for the scope, in seconds

Ref<Role> PlayersRole() {
    return Player::player ? Player::player->role : nullptr;
}

// Returns the first living animal, which the view follows, or null.
Ref<AIBase> Prey() {
    auto* roster = Battle().animals;
    if (roster)
        for (const Ref<AIBase>& animal : roster->CurrentNodeAIs)
            if (animal && !animal->isDead() && animal->aiView) return animal;
    return nullptr;
}

Vector3 PlaceOf(const AIBase& animal, E_BodyPort part) {
    const HuntAITransform& view = *animal.aiView;
    for (const Ref<HuntAnimalPart>& organ : view.AnimalParts)
        if (organ && organ->PartType == part && part != E_BodyPort::Body) return organ->transform->Position();
    return (view.ChestPoint ? *view.ChestPoint : *view.transform).Position();
}

// Watches a part of an animal: where it is on the screen, and where it will be when a bullet arrives.
class TrackedPart {
  public:
    TrackedPart(Ref<AIBase> animal, E_BodyPort part)
        : animal_(animal), part_(part), last_(PlaceOf(*animal, part)) {}

    bool Gone() const { return !animal_ || !animal_->aiView || animal_->isDead(); }
    void Look() {
        Vector3 now = PlaceOf(*animal_, part_);
        if (Time::dt > 0) speed_ += ((now - last_) / Time::dt - speed_) * std::min(1.0f, 6 * Time::dt);
        last_ = now;
    }
    float Speed() const { return glm::length(speed_); }
    Vector2 Spot(const Role& role, float lead) const {
        const Camera& eye = *role.camera->environCamera->camera;
        float flight = glm::distance(eye.transform->Position(), last_) / role.HuntRifle()->HuntBullet->Speed;
        Vector2 pixels = eye.WorldToScreen(last_ + speed_ * (flight * lead));
        Vector2 screen(Screen::Width(), Screen::Height());
        return (pixels - screen * 0.5f) * (RootCanvas::Height / screen.y);
    }

  private:
    Ref<AIBase> animal_;
    E_BodyPort part_;
    Vector3 last_, speed_{0};
};

} // namespace

std::string Hunter::WhyItCantAim() {
    auto* control = Battle().player;
    Ref<Role> role = PlayersRole();
    const auto rifle = role ? role->HuntRifle() : nullptr;
    if (!control || !rifle || !rifle->HuntBullet) return "there is no hunt";
    if (!Hunt().IsPlayerRound || !control->canBeControl) return "it isn't the player's turn";
    if (rifle->IsBulletFly || role->ContainBuff(BuffID::HuntGunFire)) return "a bullet flies";
    if (role->ContainBuff(BuffID::GunCloseAim) || role->ContainBuff(BuffID::GunInterval))
        return "the rifle isn't ready";
    if (rifle->currentBulletCount <= 0) return "the magazine is empty";
    return Prey() ? "" : "no animal lives here";
}

Routine Hunter::Shoot(E_BodyPort part) {
    if (!WhyItCantAim().empty()) co_return;
    TrackedPart target(Prey(), part);
    const float lookSeconds = nature_.reaction + Random::Float(0.3f, 1.5f); // to look around first
    for (float waited = 0; waited < nature_.longestWait; waited += Time::realDt) {
        co_await NextFrame();
        if (target.Gone() || !WhyItCantAim().empty()) co_return;
        target.Look();
        if (waited > lookSeconds && target.Speed() < kStanding) break;
    }

    const Ref<Role> role = PlayersRole();
    HunterNature nature =
        AdaptToScope(role->HuntRifle()->HunterWeaponInfo.hunterWeaponData->openTime, nature_);
    nature.longestAim = std::min(nature.longestAim, longestAim_);
    nature.steadyTime = std::min(nature.steadyTime, longestAim_ / 10);
    const Vector2 start = kThumb + Vector2(Random::Float(-60, 60), Random::Float(-40, 40));
    Input::Touch(kFinger, TouchPhase::Began, start);
    for (float waited = 0; waited < kScopeOpens && role && !role->ContainBuff(BuffID::GunAim);
         waited += Time::realDt) {
        co_await NextFrame();
        if (!target.Gone()) target.Look();
    }

    if (kind_ == HunterKind::Blind) co_await RealSeconds(1);

    // The crosshair moves farther than the finger, by this factor.
    const float reach = kCrosshairSpeed;
    const float lead = nature_.lead + nature_.leadError * Random::Float(-1, 1);
    Hand hand(nature);
    Vector2 finger = start + slide_;
    if (finger != start) {
        Input::Touch(kFinger, TouchPhase::Moved, finger);
        co_await RealSeconds(0.2f);
    }
    while (kind_ != HunterKind::Blind && role && role->ContainBuff(BuffID::GunAim) && !target.Gone() &&
           !hand.HasLifted()) {
        target.Look();
        finger = start + hand.Follow(Time::realDt, target.Spot(*role, lead)) / reach;
        Input::Touch(kFinger, TouchPhase::Moved, finger);
        co_await NextFrame();
    }
    Input::Touch(kFinger, TouchPhase::Ended, finger);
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
    auto* results = EventCenter::GetEvent(ConstKey::Event_BattleResult);
    auto over = std::make_shared<bool>(false);
    const int listens = results->Register([over](bool, int) { *over = true; });
    // In the tutorial, `Event_BattleResult` comes only after the player has closed the result panel. So the
    // loop ends as soon as that panel is open.
    const bool tutorial = !Hunt().HunterRobot;
    while (!*over && !(tutorial && !VisibleObjects("BattleEndPanel").empty())) {
        co_await Shoot(ChoosePart());
        co_await NextFrame();
    }
    results->Unregister(listens);
}

} // namespace game
