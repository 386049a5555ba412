#include "game/campaign/people/Villager.h"

#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "game/battle/BattleAICtrl.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/campaign/people/AIPerception.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanView.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"

namespace game {

[[maybe_unused]] static const bool known = AIKinds::Add<Villager>("Human");

constexpr float kWalk = 1.4f, kRun = 4.2f; // metres a second, where the tables say nothing

bool Villager::LoadView() {
    if (!HumanBase::LoadView()) return false;
    Ctrl()->AnimCtrl = std::make_unique<AnimController>(*this);
    Ctrl()->AnimCtrl->OnAnimComplete.Add(this, &Villager::OnAnimComplete);
    if (IsArmed()) Ctrl()->FightingCtrl = std::make_unique<FightingController>(*this);
    Rest();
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
    constexpr float kNear = 4, kBefore = 60; // metres, degrees to either side
    const auto* others = BattleController::Instance().GetCtrl<BattleAICtrl>();
    if (!others || !canSee || !humanView() || !humanView()->ActiveAndEnabled()) return nullptr;
    for (const Ref<AIBase>& other : others->CurrentNodeAIs) {
        const Ref<Villager> person = other.As<Villager>();
        if (!person || person == this || person->isDead() || person->IsArmed() || !person->humanView())
            continue;
        const Vector3 way = person->humanView()->transform->Position() - humanView()->transform->Position();
        if (glm::length(way) < kNear && engine::Angle(humanView()->transform->Forward(), way) < kBefore)
            return other;
    }
    return nullptr;
}

// After a hit that he survives he goes on.
void Villager::OnAnimComplete(const std::string& name) {
    if (!name.starts_with("Base.Hit.") || isDead() || !Ctrl()) return;
    Ctrl()->AnimCtrl->ExitHurt();
    if (Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->ResumeMove();
}

// ---- His day ----

bool Villager::Hears() const {
    if (!canHear || !humanView()) return false;
    const std::shared_ptr<SoundInfo> sound =
        AIPerception::Instance().Heard(humanView()->transform->Position());
    return sound && sound != heard_;
}

bool Villager::IsDisturbed() const {
    return isDead() || Hears();
}

void Villager::Rest() {
    if (Ctrl() && Ctrl()->AnimCtrl) Ctrl()->AnimCtrl->OnIdle("Idle_Stand");
}

Routine Villager::Live() {
    while (!isDead()) {
        co_await NextFrame();
        if (isFreeze || isFreezeOnLastArrow || !Ctrl()) continue;
        if (IsArmed() && Hears()) {
            heard_ = AIPerception::Instance().Heard(humanView()->transform->Position());
            ChangeStation(AIState::Warning);
            co_await Fight();
        } else if (Hears()) {
            heard_ = AIPerception::Instance().Heard(humanView()->transform->Position());
            co_await Flee(heard_->from);
        } else if (!Info.patrolPoints.empty() && !Ctrl()->InteractCtrl->pauseInteract) {
            co_await Patrol();
        }
    }
}

// There, or as far as nothing keeps him.
Routine Villager::WalkTo(Vector3 place, const std::string& clip, float speed) {
    Ctrl()->MoveCtrl->MoveTo(place, 0.2f);
    Ctrl()->AnimCtrl->SetSpeed(speed / (clip == "Walk" ? kWalk : 3.2f)); // so that his feet don't slide
    while (!isDead() && Ctrl() && Ctrl()->MoveCtrl) {
        const bool isHeld = isFreeze || isFreezeOnLastArrow || Ctrl()->MoveCtrl->pauseMove;
        if (!isHeld && Ctrl()->MoveCtrl->IsMoveEnd(0.1f)) break; // also when nobody gets there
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
    Rest();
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
    co_await Seconds(0.6f);
    if (isDead() || !Ctrl()) co_return;
    // The farthest of his places from where it came.
    const AIPointInfo* safe = nullptr;
    for (const AIPointInfo& point : Info.retreatPoints)
        if (!safe || glm::distance(point.pos, from) > glm::distance(safe->pos, from)) safe = &point;
    if (safe) co_await WalkTo(safe->pos, "Run_Flee", Info.runSpeed > 0 ? Info.runSpeed : kRun);
    if (isDead() || !Ctrl() || !Ctrl()->AnimCtrl) co_return;
    ChangeStation(AIState::Hide);
    Ctrl()->AnimCtrl->On("Hide", "IdleMan_SquatAim");
    co_await Seconds(std::max(Info.scareTime, 1.0f));
    if (!isDead()) Rest();
}

Routine Villager::Fight() {
    FightingController& fight = *Ctrl()->FightingCtrl;
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    if (!hunter) co_return;
    for (AIPointInfo& point : Info.attackPoints)
        if (point.positionState == PositionState::UnUsed) {
            fight.ResetAP();
            fight.currentAP = &point;
            point.positionState = PositionState::Used;
            break;
        }
    if (fight.currentAP)
        co_await WalkTo(fight.currentAP->pos, "Run", Info.runSpeed > 0 ? Info.runSpeed : kRun);
    if (isDead() || !Ctrl() || !hunter) co_return;

    ChangeStation(AIState::Attack);
    fight.SetTarget({.hunter = Ref<IRole>(hunter.Get())});
    fight.RegistRotation();
    if (Info.killTime > 0) fight.StartRunTimer();
    while (!isDead() && Ctrl() && Ctrl()->AnimCtrl && hunter && !hunter->ContainBuff(BuffID::Death)) {
        Ctrl()->AnimCtrl->On("Aiming", "Idle_Aim");
        co_await Seconds(
            Random::Float(std::max(Info.aimmingMinTime, 0.5f), std::max(Info.aimmingMaxTime, 1.0f)));
        if (isDead() || !Ctrl() || !Ctrl()->AnimCtrl) co_return;
        if (isFreeze || isFreezeOnLastArrow) continue;
        co_await Seconds(Ctrl()->AnimCtrl->On("Attack", "Fire", true));
    }
    if (isDead() || !Ctrl() || !Ctrl()->FightingCtrl) co_return;
    Ctrl()->FightingCtrl->UnRegistRotation();
    Rest();
}

} // namespace game
