#include "game/campaign/people/Throwable.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/scene/Layers.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/campaign/levels/DroppedProps.h"
#include "game/campaign/people/FightingController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/world/animals/AITransform.h"

namespace game {

REGISTER_COMPONENT(ThrowableItem)
REGISTER_COMPONENT(FeiXingQi)
REGISTER_COMPONENT(HuaXiangSan)
REGISTER_COMPONENT(Grenade)

void ThrowableItem::ResetItem() {
    isHeld_ = true;
    if (!rigidbody) return;
    rigidbody->gravity = false;
    rigidbody->kinematic = true;
}

void ThrowableItem::Throw(Vector3 force) {
    isHeld_ = false;
    if (!rigidbody) return;
    rigidbody->SetEnabled(true);
    rigidbody->gravity = true;
    rigidbody->kinematic = false;
    rigidbody->AddForce(force);
}

Routine ThrowableItem::SetPos() {
    const Ref<ThrowableItem> self(this);
    const Vector3 initialPosition = transform->Position();
    GameDebug::Log("位置0", initialPosition.x, " ", initialPosition.y, " ", initialPosition.z);
    for (int i = 0; i < 3; ++i) co_await NextFrame();
    if (self) transform->SetPosition(initialPosition);
}

static void ShowExplosion(const Transform& explodingTransform) {
    if (auto* effects = Battle().effects)
        if (auto explosion = effects->Play(EffectName::Explosion002, explodingTransform.Position()))
            explosion->SetDispear(true);
}

void FeiXingQi::Throw(Vector3) {
    object->SetActive(false);
    ShowExplosion(*transform);
}

// ---- The paraglider ----

// Returns the pilot's first retreat point, or else the first patrol point, or else a place above the hunter.
static Vector3 FlightDestination(const HumanBase* paragliderPilot, Vector3 currentPosition) {
    if (paragliderPilot && !paragliderPilot->Info.retreatPoints.empty())
        return paragliderPilot->Info.retreatPoints.front().pos;
    if (paragliderPilot && !paragliderPilot->Info.patrolPoints.empty())
        return paragliderPilot->Info.patrolPoints.front().pos;
    Log::Error("降落伞没有配置撤退点");
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    return (hunter ? hunter->transform->Position() : currentPosition) + 10.0f * kUp;
}

void HuaXiangSan::Throw(AIBase& carrier, Vector3) {
    if (StayItem) StayItem->SetParent(object->Parent());
    DroppedProps::Drop(object);
    const auto* paragliderPilot = dynamic_cast<const HumanBase*>(&carrier);
    flightRoutine_.Stop();
    flightRoutine_ = StartRoutine(this, Move(FlightDestination(paragliderPilot, transform->Position()),
                                             paragliderPilot ? paragliderPilot->Info.runSpeed : 0));
}

Routine HuaXiangSan::Move(Vector3 destination, float degreesPerFrame) {
    constexpr float kOvershoot = 20, kFlightSpeed = 5; // metres; metres per second
    constexpr float kFrameRate = 30;                   // the one that `degreesPerFrame` is meant for
    const Vector3 toDestination = destination - transform->Position();
    const Vector3 horizontalDirection(toDestination.x, 0, toDestination.z);
    destination += kOvershoot * Normalized(toDestination);
    if (glm::length(horizontalDirection) > 0.01f) {
        const Vector3 leftDirection = -(LookRotation(horizontalDirection) * kRight);
        const Quaternion goalRotation = LookRotation(leftDirection, horizontalDirection);
        const float turnSpeed = std::max(degreesPerFrame, 1.0f) * kFrameRate;
        for (float angle; (angle = Angle(transform->Rotation(), goalRotation)) > 0.1f; co_await NextFrame())
            transform->SetRotation(
                Slerp(transform->Rotation(), goalRotation, std::min(1.0f, turnSpeed * Time::dt / angle)));
    }
    TweenPosition(transform, destination, glm::distance(transform->Position(), destination) / kFlightSpeed)
        .Eased(Ease::Linear);
}

// ---- The grenade ----

void Grenade::Throw(AIBase& carrier, Vector3 force) {
    thrower_ = &carrier;
    if (const auto* throwingPerson = dynamic_cast<const HumanBase*>(&carrier)) {
        if (throwingPerson->Info.explosionRange > 0) range = throwingPerson->Info.explosionRange;
        if (throwingPerson->Info.explosionDamage > 0) damage = throwingPerson->Info.explosionDamage;
    }
    Throw(force);
}

void Grenade::Throw(Vector3 force) {
    ThrowableItem::Throw(force);
    StartRoutine(this, ExplodeAfterFuse());
}

void Grenade::OnCollisionEnter(Collider& other) {
    const bool isPerson = other.object->layer == Layers::Index("NPC");
    if (rigidbody && !isPerson) rigidbody->drag = 0.99f;
}

Routine Grenade::ExplodeAfterFuse() {
    co_await Seconds(fuse);
    ShowExplosion(*transform);
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Bomb, "grenade");
    const auto isInRange = [this](const Transform& target) {
        return glm::distance(target.Position(), transform->Position()) < range;
    };
    if (const auto* roster = Battle().animals)
        for (const Ref<AIBase>& person : std::vector(roster->CurrentNodeAIs))
            if (person && person->view() && !person->isDead() && isInRange(*person->view()->transform))
                person->Hurt(damage, nullptr,
                             person->view()->transform->Position() + kUp - transform->Position());
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    if (hunter && isInRange(*hunter->transform)) KillHunter(*hunter, thrower_);
    Destroy(object);
}

} // namespace game
