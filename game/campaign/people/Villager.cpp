#include "game/campaign/people/Villager.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "game/battle/BattleAICtrl.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/campaign/people/AIWeapon.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanView.h"
#include "game/campaign/people/Throwable.h"

namespace game {

[[maybe_unused]] static const bool isVillagerRegistered = AIKinds::Add<Villager>("Human");

constexpr float kWalkSpeed = 1.4f, kRunSpeed = 4.2f; // metres per second, if the tables have no value

bool Villager::LoadView() {
    if (!HumanBase::LoadView()) return false;
    Ctrl()->AnimCtrl = std::make_unique<AnimController>(*this);
    if (IsArmed()) {
        Ctrl()->FightingCtrl = std::make_unique<FightingController>(*this);
        CreateWeapon();
    }
    // Ignores older sounds.
    lastHeardSound_ = AIPerception::Instance().LatestSoundAt(humanView()->transform->Position());
    PlayIdleClip();
    StartRoutine(humanView().Get(), RunEverydayLife());
    return true;
}

std::string Villager::GetHurtAnim(HitMaterial hitMaterial) const {
    switch (hitMaterial) {
    case HitMaterial::Head: return "Hit_Head";
    case HitMaterial::ArmL:
    case HitMaterial::ArmR:
    case HitMaterial::Arm: return "Hit_Arm";
    case HitMaterial::LegL:
    case HitMaterial::LegR:
    case HitMaterial::Leg: return "Hit_Leg";
    default: return "Hit_Chest";
    }
}

Ref<AIBase> Villager::IsSeeSpecialAI() {
    constexpr float kMaxGreetingDistance = 4, kMaxGreetingAngle = 60; // metres; degrees to either side
    const auto* roster = Battle().animals;
    if (!roster || !canSee || !IsAtEase() || !humanView() || !humanView()->ActiveAndEnabled() || IsFlying())
        return nullptr;
    for (const Ref<AIBase>& candidate : roster->CurrentNodeAIs) {
        const Ref<Villager> person = candidate.As<Villager>();
        if (!person || person == this || !person->IsAtEase() || person->IsArmed() || !person->humanView())
            continue;
        const Vector3 toPerson =
            person->humanView()->transform->Position() - humanView()->transform->Position();
        if (glm::length(toPerson) < kMaxGreetingDistance &&
            Angle(humanView()->transform->Forward(), toPerson) < kMaxGreetingAngle)
            return candidate;
    }
    return nullptr;
}

// ---- Everyday life ----

bool Villager::HearsNewSound() const {
    if (!canHear || !humanView()) return false;
    const std::shared_ptr<SoundInfo> latestSound =
        AIPerception::Instance().LatestSoundAt(humanView()->transform->Position());
    // An older sound may outlast `lastHeardSound_`.
    return latestSound && (!lastHeardSound_ || latestSound->startTime > lastHeardSound_->startTime);
}

bool Villager::IsHoldingGun() const {
    return weapon_ && weapon_->object->ActiveSelf() && !weapon_.As<CloseWeapon>();
}

bool Villager::IsFlying() const {
    return humanView() &&
           (humanView()->object->FirstBelow<HuaXiangSan>() || humanView()->object->FirstBelow<FeiXingQi>());
}

void Villager::PlayIdleClip() {
    if (!Ctrl() || !Ctrl()->AnimCtrl) return;
    if (IsFlying())
        Ctrl()->AnimCtrl->OnIdle(humanView()->object->FirstBelow<FeiXingQi>() ? "Hover" : "Glide");
    else
        Ctrl()->AnimCtrl->OnIdle(IsHoldingGun() ? "Idle_Gun" : "Idle_Stand");
}

Routine Villager::RunEverydayLife() {
    while (!isDead()) {
        co_await NextFrame();
        if (IsImmobile() || !Ctrl()) continue;
        if (IsFlying()) {
            if (!Info.patrolPoints.empty()) co_await Glide();
        } else if (IsArmed() && (HearsNewSound() || std::exchange(isSummonedToFight_, false))) {
            lastHeardSound_ = AIPerception::Instance().LatestSoundAt(humanView()->transform->Position());
            ChangeStation(AIState::Warning);
            co_await Fight();
        } else if (HearsNewSound()) {
            lastHeardSound_ = AIPerception::Instance().LatestSoundAt(humanView()->transform->Position());
            co_await Flee(lastHeardSound_->from);
        } else if (!Info.patrolPoints.empty() && IsAtEase()) {
            co_await Patrol();
        }
    }
}

// Walks or runs to `destination`. A sound interrupts a walk, but not a run.
Routine Villager::WalkTo(Vector3 destination, std::string clipName, float speed) {
    if (!Ctrl()->MoveCtrl->navMeshAgent) co_return;
    Ctrl()->MoveCtrl->MoveTo(destination, 0.2f);
    // So that the feet don't slide.
    Ctrl()->AnimCtrl->SetSpeed(speed / (clipName == "Walk" ? kWalkSpeed : 3.2f));
    while (!isDead() && Ctrl() && Ctrl()->MoveCtrl) {
        const bool isPaused = IsImmobile() || Ctrl()->MoveCtrl->pauseMove;
        if (!isPaused && Ctrl()->MoveCtrl->IsMoveEnd(0.1f)) break; // also true if the place can't be reached
        if (!isPaused) Ctrl()->AnimCtrl->OnMove(clipName, speed);
        co_await NextFrame();
        if (clipName == "Walk" && HearsNewSound()) break;
    }
    if (isDead() || !Ctrl() || !Ctrl()->MoveCtrl) co_return;
    Ctrl()->MoveCtrl->StopMove();
    Ctrl()->AnimCtrl->SetSpeed(1);
}

Routine Villager::Patrol() {
    ChangeStation(AIState::Patrol);
    const size_t patrolPointIndex = nextPatrolPointIndex_++ % Info.patrolPoints.size();
    co_await WalkTo(Info.patrolPoints[patrolPointIndex].pos, "Walk",
                    Info.walkSpeed > 0 ? Info.walkSpeed : kWalkSpeed);
    if (IsDisturbed()) co_return;
    PlayIdleClip();
    if (patrolPointIndex < AiInfo.pointEvents.size())
        for (const PointEvent& event : AiInfo.pointEvents[patrolPointIndex]) {
            const std::shared_ptr<NPCPointEvent> runningEvent = game::DoAction(event, *this);
            while (runningEvent && !runningEvent->IsComplete() && !IsDisturbed()) co_await NextFrame();
        }
    for (const double pauseEndTime = Time::time + 2; Time::time < pauseEndTime && !IsDisturbed();)
        co_await NextFrame();
}

Routine Villager::Flee(Vector3 soundPosition) {
    ChangeStation(AIState::Scare);
    Ctrl()->MoveCtrl->PauseMove();
    if (Ctrl()->AnimCtrl) Ctrl()->AnimCtrl->On("Scare", "Listen");
    co_await OwnSeconds(0.6f);
    if (isDead() || !Ctrl()) co_return;
    // The retreat point that is farthest from the sound.
    const AIPointInfo* safestPoint = nullptr;
    for (const AIPointInfo& point : Info.retreatPoints)
        if (!safestPoint ||
            glm::distance(point.pos, soundPosition) > glm::distance(safestPoint->pos, soundPosition))
            safestPoint = &point;
    if (safestPoint)
        co_await WalkTo(safestPoint->pos, "Run_Flee", Info.runSpeed > 0 ? Info.runSpeed : kRunSpeed);
    if (isDead() || !Ctrl() || !Ctrl()->AnimCtrl) co_return;
    ChangeStation(AIState::Hide);
    Ctrl()->AnimCtrl->On("Hide", "IdleMan_SquatAim");
    co_await OwnSeconds(std::max(Info.scareTime, 1.0f));
    if (!isDead()) PlayIdleClip();
}

// Flies to the next patrol point: always forward, and in wide turns.
Routine Villager::Glide() {
    constexpr float kArrivalDistance = 5, kTurnSpeed = 30; // metres; degrees per second
    const Vector3 goal = Info.patrolPoints[nextPatrolPointIndex_++ % Info.patrolPoints.size()].pos;
    const Ref<Transform> body = humanView()->transform;
    ChangeStation(AIState::Patrol);
    while (!isDead() && glm::distance(body->Position(), goal) > kArrivalDistance) {
        co_await NextFrame();
        if (IsImmobile() || isDead()) continue;
        const Vector3 toGoal = goal - body->Position(), horizontalToGoal(toGoal.x, 0, toGoal.z);
        const float speed = Info.walkSpeed > 0 ? Info.walkSpeed : kRunSpeed;
        if (const float angleToGoal = Angle(body->Forward(), horizontalToGoal);
            glm::length(horizontalToGoal) > 0.1f && angleToGoal > 0.1f)
            body->SetRotation(Slerp(body->Rotation(), LookRotation(horizontalToGoal),
                                    std::min(1.0f, kTurnSpeed * Time::dt / angleToGoal)));
        const float slope = toGoal.y / std::max(glm::length(horizontalToGoal), kArrivalDistance);
        body->SetPosition(body->Position() + (body->Forward() + slope * kUp) * (speed * Time::dt));
    }
}

} // namespace game
