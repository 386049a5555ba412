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

[[maybe_unused]] static const bool knowsVillager = AIKinds::Add<Villager>("Human");

constexpr float kWalk = 1.4f, kRun = 4.2f; // metres per second, if the tables have no value

bool Villager::LoadView() {
    if (!HumanBase::LoadView()) return false;
    Ctrl()->AnimCtrl = std::make_unique<AnimController>(*this);
    if (IsArmed()) {
        Ctrl()->FightingCtrl = std::make_unique<FightingController>(*this);
        TakeWeapon();
    }
    heard_ = AIPerception::Instance().Heard(humanView()->transform->Position()); // ignores older sounds
    PlayIdle();
    StartRoutine(humanView().Get(), Live());
    return true;
}

std::string Villager::GetHurtAnim(HitMaterial part) const {
    switch (part) {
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
    constexpr float kNear = 4, kBefore = 60; // metres; degrees to either side
    const auto* others = Battle().animals;
    if (!others || !canSee || !IsAtEase() || !humanView() || !humanView()->ActiveAndEnabled() || Flies())
        return nullptr;
    for (const Ref<AIBase>& other : others->CurrentNodeAIs) {
        const Ref<Villager> person = other.As<Villager>();
        if (!person || person == this || !person->IsAtEase() || person->IsArmed() || !person->humanView())
            continue;
        const Vector3 toPerson =
            person->humanView()->transform->Position() - humanView()->transform->Position();
        if (glm::length(toPerson) < kNear && Angle(humanView()->transform->Forward(), toPerson) < kBefore)
            return other;
    }
    return nullptr;
}

// ---- Everyday life ----

bool Villager::Hears() const {
    if (!canHear || !humanView()) return false;
    const std::shared_ptr<SoundInfo> sound =
        AIPerception::Instance().Heard(humanView()->transform->Position());
    return sound && (!heard_ || sound->begun > heard_->begun); // an older sound may outlast `heard_`
}

bool Villager::HoldsGun() const {
    return weapon_ && weapon_->object->ActiveSelf() && !weapon_.As<CloseWeapon>();
}

bool Villager::Flies() const {
    return humanView() &&
           (humanView()->object->FirstBelow<HuaXiangSan>() || humanView()->object->FirstBelow<FeiXingQi>());
}

void Villager::PlayIdle() {
    if (!Ctrl() || !Ctrl()->AnimCtrl) return;
    if (Flies())
        Ctrl()->AnimCtrl->OnIdle(humanView()->object->FirstBelow<FeiXingQi>() ? "Hover" : "Glide");
    else
        Ctrl()->AnimCtrl->OnIdle(HoldsGun() ? "Idle_Gun" : "Idle_Stand");
}

Routine Villager::Live() {
    while (!isDead()) {
        co_await NextFrame();
        if (IsImmobile() || !Ctrl()) continue;
        if (Flies()) {
            if (!Info.patrolPoints.empty()) co_await Glide();
        } else if (IsArmed() && (Hears() || std::exchange(isCalled_, false))) {
            heard_ = AIPerception::Instance().Heard(humanView()->transform->Position());
            ChangeStation(AIState::Warning);
            co_await Fight();
        } else if (Hears()) {
            heard_ = AIPerception::Instance().Heard(humanView()->transform->Position());
            co_await Flee(heard_->from);
        } else if (!Info.patrolPoints.empty() && IsAtEase()) {
            co_await Patrol();
        }
    }
}

// Walks or runs to `place`. A sound interrupts a walk, but not a run.
Routine Villager::WalkTo(Vector3 place, std::string clip, float speed) {
    if (!Ctrl()->MoveCtrl->navMeshAgent) co_return;
    Ctrl()->MoveCtrl->MoveTo(place, 0.2f);
    Ctrl()->AnimCtrl->SetSpeed(speed / (clip == "Walk" ? kWalk : 3.2f)); // so that the feet don't slide
    while (!isDead() && Ctrl() && Ctrl()->MoveCtrl) {
        const bool isHeld = IsImmobile() || Ctrl()->MoveCtrl->pauseMove;
        if (!isHeld && Ctrl()->MoveCtrl->IsMoveEnd(0.1f)) break; // also true if the place can't be reached
        if (!isHeld) Ctrl()->AnimCtrl->OnMove(clip, speed);
        co_await NextFrame();
        if (clip == "Walk" && Hears()) break;
    }
    if (isDead() || !Ctrl() || !Ctrl()->MoveCtrl) co_return;
    Ctrl()->MoveCtrl->StopMove();
    Ctrl()->AnimCtrl->SetSpeed(1);
}

Routine Villager::Patrol() {
    ChangeStation(AIState::Patrol);
    const size_t point = next_++ % Info.patrolPoints.size();
    co_await WalkTo(Info.patrolPoints[point].pos, "Walk", Info.walkSpeed > 0 ? Info.walkSpeed : kWalk);
    if (IsDisturbed()) co_return;
    PlayIdle();
    if (point < AiInfo.pointEvents.size())
        for (const PointEvent& event : AiInfo.pointEvents[point]) {
            const std::shared_ptr<NPCPointEvent> running = game::DoAction(event, *this);
            while (running && !running->IsComplete() && !IsDisturbed()) co_await NextFrame();
        }
    for (const double until = Time::time + 2; Time::time < until && !IsDisturbed();) co_await NextFrame();
}

Routine Villager::Flee(Vector3 from) {
    ChangeStation(AIState::Scare);
    Ctrl()->MoveCtrl->PauseMove();
    if (Ctrl()->AnimCtrl) Ctrl()->AnimCtrl->On("Scare", "Listen");
    co_await OwnSeconds(0.6f);
    if (isDead() || !Ctrl()) co_return;
    // The retreat point that is farthest from the sound.
    const AIPointInfo* safe = nullptr;
    for (const AIPointInfo& point : Info.retreatPoints)
        if (!safe || glm::distance(point.pos, from) > glm::distance(safe->pos, from)) safe = &point;
    if (safe) co_await WalkTo(safe->pos, "Run_Flee", Info.runSpeed > 0 ? Info.runSpeed : kRun);
    if (isDead() || !Ctrl() || !Ctrl()->AnimCtrl) co_return;
    ChangeStation(AIState::Hide);
    Ctrl()->AnimCtrl->On("Hide", "IdleMan_SquatAim");
    co_await OwnSeconds(std::max(Info.scareTime, 1.0f));
    if (!isDead()) PlayIdle();
}

// Flies to the next patrol point: always forward, and in wide turns.
Routine Villager::Glide() {
    constexpr float kThere = 5, kBend = 30; // metres; degrees per second
    const Vector3 goal = Info.patrolPoints[next_++ % Info.patrolPoints.size()].pos;
    const Ref<Transform> body = humanView()->transform;
    ChangeStation(AIState::Patrol);
    while (!isDead() && glm::distance(body->Position(), goal) > kThere) {
        co_await NextFrame();
        if (IsImmobile() || isDead()) continue;
        const Vector3 toGoal = goal - body->Position(), level(toGoal.x, 0, toGoal.z);
        const float speed = Info.walkSpeed > 0 ? Info.walkSpeed : kRun;
        if (const float angle = Angle(body->Forward(), level); glm::length(level) > 0.1f && angle > 0.1f)
            body->SetRotation(
                Slerp(body->Rotation(), LookRotation(level), std::min(1.0f, kBend * Time::dt / angle)));
        const float climbs = toGoal.y / std::max(glm::length(level), kThere);
        body->SetPosition(body->Position() + (body->Forward() + climbs * kUp) * (speed * Time::dt));
    }
}

} // namespace game
