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
    inContro_ = true;
    if (!rigidbody) return;
    rigidbody->gravity = false;
    rigidbody->kinematic = true;
}

void ThrowableItem::Throw(Vector3 force) {
    inContro_ = false;
    if (!rigidbody) return;
    rigidbody->SetEnabled(true);
    rigidbody->gravity = true;
    rigidbody->kinematic = false;
    rigidbody->AddForce(force);
}

Routine ThrowableItem::SetPos() {
    const Ref<ThrowableItem> self(this);
    const Vector3 at = transform->Position();
    GameDebug::Log("位置0", at.x, " ", at.y, " ", at.z);
    for (int i = 0; i < 3; ++i) co_await NextFrame();
    if (self) transform->SetPosition(at);
}

static void Explode(const Transform& at) {
    if (auto* effects = Battle().effects)
        if (auto burst = effects->Play(EffectName::Explosion002, at.Position())) burst->SetDispear(true);
}

void FeiXingQi::Throw(Vector3) {
    object->SetActive(false);
    Explode(*transform);
}

// ---- The paraglider ----

// Returns the pilot's first retreat point, or else the first patrol point, or else a place above the hunter.
static Vector3 Destination(const HumanBase* pilot, Vector3 here) {
    if (pilot && !pilot->Info.retreatPoints.empty()) return pilot->Info.retreatPoints.front().pos;
    if (pilot && !pilot->Info.patrolPoints.empty()) return pilot->Info.patrolPoints.front().pos;
    Log::Error("降落伞没有配置撤退点");
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    return (hunter ? hunter->transform->Position() : here) + 10.0f * kUp;
}

void HuaXiangSan::Throw(AIBase& carrier, Vector3) {
    if (StayItem) StayItem->SetParent(object->Parent());
    DroppedProps::Drop(object);
    const auto* pilot = dynamic_cast<const HumanBase*>(&carrier);
    coroutine_.Stop();
    coroutine_ =
        StartRoutine(this, Move(Destination(pilot, transform->Position()), pilot ? pilot->Info.runSpeed : 0));
}

Routine HuaXiangSan::Move(Vector3 point, float speed) {
    constexpr float kBeyond = 20, kFlight = 5; // metres; metres per second
    constexpr float kFrames = 30;              // `speed` is in degrees per frame, at this frame rate
    const Vector3 toPoint = point - transform->Position();
    const Vector3 ahead(toPoint.x, 0, toPoint.z);
    point += kBeyond * Normalized(toPoint);
    if (glm::length(ahead) > 0.01f) {
        const Vector3 left = -(LookRotation(ahead) * kRight);
        const Quaternion goal = LookRotation(left, ahead);
        const float turn = std::max(speed, 1.0f) * kFrames;
        for (float angle; (angle = Angle(transform->Rotation(), goal)) > 0.1f; co_await NextFrame())
            transform->SetRotation(
                Slerp(transform->Rotation(), goal, std::min(1.0f, turn * Time::dt / angle)));
    }
    TweenPosition(transform, point, glm::distance(transform->Position(), point) / kFlight)
        .Eased(Ease::Linear);
}

// ---- The grenade ----

void Grenade::Throw(AIBase& carrier, Vector3 force) {
    thrower_ = &carrier;
    if (const auto* thrower = dynamic_cast<const HumanBase*>(&carrier)) {
        if (thrower->Info.explosionRange > 0) range = thrower->Info.explosionRange;
        if (thrower->Info.explosionDamage > 0) damage = thrower->Info.explosionDamage;
    }
    Throw(force);
}

void Grenade::Throw(Vector3 force) {
    ThrowableItem::Throw(force);
    StartRoutine(this, Burst());
}

void Grenade::OnCollisionEnter(Collider& other) {
    const bool isPerson = other.object->layer == Layers::Index("NPC");
    if (rigidbody && !isPerson) rigidbody->drag = 0.99f;
}

Routine Grenade::Burst() {
    co_await Seconds(fuse);
    Explode(*transform);
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Bomb, "grenade");
    const auto isNear = [this](const Transform& who) {
        return glm::distance(who.Position(), transform->Position()) < range;
    };
    if (const auto* roster = Battle().animals)
        for (const Ref<AIBase>& each : std::vector(roster->CurrentNodeAIs))
            if (each && each->view() && !each->isDead() && isNear(*each->view()->transform))
                each->Hurt(damage, nullptr,
                           each->view()->transform->Position() + kUp - transform->Position());
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    if (hunter && isNear(*hunter->transform)) KillHunter(*hunter, thrower_);
    Destroy(object);
}

} // namespace game
