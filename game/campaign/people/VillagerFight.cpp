// How an armed villager fights: takes a free place, aims and fires, throws what is in the left hand, or runs
// at the hunter with a bat.
#include <algorithm>

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/campaign/levels/DroppedProps.h"
#include "game/campaign/people/AIWeapon.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanView.h"
#include "game/campaign/people/Throwable.h"
#include "game/campaign/people/Villager.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/resources/ResMgr.h"

namespace game {

void Villager::CreateWeapon() {
    if (Info.weaponPrefabName.empty()) return;
    auto weaponTemplate =
        AssetKit::ResMgr::Instance().LoadAssets<Template>("AIWeapon/" + Info.weaponPrefabName);
    const Ref<Transform> hand =
        AiInfo.weaponOnLeftHand ? humanView()->LeftHandPoint : humanView()->RightHandPoint;
    if (!weaponTemplate || !hand) return Log::Error(Label() + " has no weapon " + Info.weaponPrefabName);
    const Ref<SceneObject> weaponObject = Instantiate(weaponTemplate->Original(), hand->object);
    weaponObject->SetSiblingIndex(0); // makes `ThrowHandObj` drop the weapon: it takes the hand's first child
    weaponObject->SetActive(AiInfo.isTakeOutWeapon);
    weapon_ = weaponObject->Get<AIWeapon>();
    Ctrl()->FightingCtrl->IsTakeOutWeapon = AiInfo.isTakeOutWeapon;
}

bool Villager::CanFight() const {
    return !isDead() && Ctrl() && Ctrl()->AnimCtrl && Ctrl()->FightingCtrl && Ctrl()->MoveCtrl;
}

Routine Villager::Fight() {
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    if (!hunter || !CanFight()) co_return;
    if (weapon_) weapon_->object->SetActive(true);
    Ctrl()->FightingCtrl->IsTakeOutWeapon = true;
    const auto freeAttackPoint =
        std::ranges::find(Info.attackPoints, PositionState::UnUsed, &AIPointInfo::positionState);
    if (freeAttackPoint != Info.attackPoints.end()) {
        Ctrl()->FightingCtrl->ResetAP();
        Ctrl()->FightingCtrl->currentAP = &*freeAttackPoint;
        freeAttackPoint->positionState = PositionState::Used;
        co_await WalkTo(freeAttackPoint->pos, IsHoldingGun() ? "Run_Gun" : "Run",
                        Info.runSpeed > 0 ? Info.runSpeed : 4.2f);
    }
    if (!CanFight() || !hunter) co_return;

    ChangeStation(AIState::Attack);
    Ctrl()->FightingCtrl->SetTarget({.hunter = Ref<IRole>(hunter.Get())});
    if (!AiInfo.isMeleeAttacker) {
        Ctrl()->FightingCtrl->RegistRotation();
        if (Info.killTime > 0) Ctrl()->FightingCtrl->StartRunTimer();
    }
    const double grenadeThrowTime = Time::time + AiInfo.grenadeDelay,
                 callHelpTime = Time::time + Info.callHelpTime;
    while (CanFight() && hunter && !hunter->isDead()) {
        if (IsImmobile())
            co_await NextFrame();
        else if (AiInfo.throwGrenade && !hasThrownGrenade_ && Time::time >= grenadeThrowTime)
            co_await ThrowGrenade();
        else if (AiInfo.isSummoner && !hasCalledForHelp_ && Time::time >= callHelpTime)
            CallForHelp();
        else if (AiInfo.isMeleeAttacker)
            co_await Strike(hunter);
        else
            co_await AimAndFire();
    }
    if (!CanFight()) co_return;
    Ctrl()->FightingCtrl->UnRegistRotation();
    PlayIdleClip();
}

void Villager::CallForHelp() {
    hasCalledForHelp_ = true;
    ChangeStation(AIState::CallHelp); // a task of the node can react with `Roster::SummonAI`
    ChangeStation(AIState::Attack);
}

Routine Villager::AimAndFire() {
    const Ref<AISniperWeapon> sniperWeapon = weapon_.As<AISniperWeapon>();
    Ctrl()->AnimCtrl->On("Aiming", "Idle_Aim");
    if (sniperWeapon) sniperWeapon->SeekTarget(Ctrl()->FightingCtrl->Target());
    const float minAimSeconds = std::max(Info.aimmingMinTime, 0.5f),
                maxAimSeconds = std::max(Info.aimmingMaxTime, 1.0f);
    co_await OwnSeconds(Random::Float(minAimSeconds, std::max(minAimSeconds, maxAimSeconds)));
    if (sniperWeapon) sniperWeapon->StopSeek();
    if (!CanFight()) co_return;
    const float clipSeconds = Ctrl()->AnimCtrl->On("Attack", "Fire", true);
    if (weapon_) weapon_->Fire(*this);
    co_await OwnSeconds(std::max(clipSeconds, 0.1f));
}

// Runs to the hunter and strikes. If the hunter can't be reached, waits with the bat raised.
Routine Villager::Strike(Ref<Role> hunter) {
    // Metres; the hunter's position is at eye level.
    constexpr float kStrikeDistance = 2.5f, kStopDistance = 1.5f, kEyeHeight = 1.7f;
    const auto toHunter = [this, hunter] {
        const Vector3 offset = hunter->transform->Position() - humanView()->transform->Position();
        return Vector3(offset.x, 0, offset.z);
    };
    const float initialDistance = glm::length(toHunter());
    if (initialDistance > kStrikeDistance) {
        const Vector3 strikePosition =
            hunter->transform->Position() - kStopDistance * Normalized(toHunter()) - kEyeHeight * kUp;
        co_await WalkTo(strikePosition, "Run", Info.runSpeed > 0 ? Info.runSpeed : 4.2f);
        if (!CanFight() || !hunter) co_return;
    }
    const float remainingDistance = glm::length(toHunter());
    if (remainingDistance > 0.1f) humanView()->transform->SetForward(toHunter());
    if (remainingDistance > kStrikeDistance) {
        if (remainingDistance > initialDistance - 0.5f) Ctrl()->AnimCtrl->On("Alert", "Idle_Bat");
        co_await OwnSeconds(1);
        co_return;
    }
    if (Info.killTime > 0) Ctrl()->FightingCtrl->StartRunTimer();
    co_await OwnSeconds(std::max(Ctrl()->AnimCtrl->On("Attack", "Strike", true), 0.1f));
}

// ---- The grenade ----

// Returns the velocity that carries something by `offset` in `flightSeconds`, falling as it flies.
static Vector3 ThrowVelocity(Vector3 offset, float flightSeconds) {
    return offset / flightSeconds - Physics::gravity * (flightSeconds / 2);
}

Routine Villager::ThrowGrenade() {
    constexpr float kReleaseFraction = 0.45f, kThrowSpeed = 14; // share of the clip; metres per second
    hasThrownGrenade_ = true;
    const Ref<Transform> hand = humanView()->LeftHandPoint;
    const Ref<ThrowableItem> throwable = hand ? hand->object->FirstBelow<ThrowableItem>() : nullptr;
    if (!throwable) co_return Log::Error(Label() + " has nothing to throw");
    const float clipSeconds = Ctrl()->AnimCtrl->On("Attack", "Throw", true);
    co_await OwnSeconds(clipSeconds * kReleaseFraction);
    if (!CanFight() || !throwable) co_return;

    DroppedProps::Drop(throwable->object);
    for (const Ref<Collider>& collider : throwable->object->AllBelow<Collider>(true))
        collider->SetEnabled(true);
    const Vector3 offsetToTarget = Info.throwTargetPoint - throwable->transform->Position();
    const Ref<Rigidbody> body = throwable->Get<Rigidbody>();
    const float mass = body ? body->mass : 1;
    throwable->Throw(*this, ThrowVelocity(offsetToTarget,
                                          std::clamp(glm::length(offsetToTarget) / kThrowSpeed, 0.6f, 3.0f)) *
                                (mass / Time::fixedStep));
    co_await OwnSeconds(clipSeconds * (1 - kReleaseFraction));
}

} // namespace game
