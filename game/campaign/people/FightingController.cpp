#include "game/campaign/people/FightingController.h"

#include "engine/frame/Time.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/gun/Role.h"

namespace game {

FightingController::FightingController(HumanBase& owner)
    : killTargetTime(owner.Info.killTime), owner_(owner) {
    if (Ref<HumanView> view = owner.humanView())
        for (const Ref<Component>& each : view->object->AllBelow<Component>())
            if (dynamic_cast<IHitObject*>(each.Get())) DeadPoint.push_back(each->transform);
    GameDebug::Log("killTargetTime = ", killTargetTime);
}

void FightingController::SetTarget(const Opponent& target) {
    if (target == target_) return;
    StopKillTimer();
    target_ = target;
}

// ---- The timer for killing the target ----

void KillHunter(Role& hunter, Ref<AIBase> killer) {
    constexpr float kLethalDamage = 100;
    const Ref<Role> weakHunter(&hunter);
    EventCenter::Dispatch(ConstKey::Event_PlayerDie, killer);
    if (!weakHunter) return;
    hunter.SaveHurtai(killer);
    hunter.ChangeHp(kLethalDamage);
    hunter.AddBuff(BuffID::Death);
}

static Ref<Role> HunterOf(const Opponent& opponent) {
    return opponent.hunter.As<Role>();
}

void FightingController::StartRunTimer() {
    if (killTargetTime == -1) return;
    if (target_.ai && target_.ai->AiInfo.camp == AIType::Neutral) return StartKillTimer(0.1f);
    StartRunTimer(killTargetTime);
}

void FightingController::StartRunTimer(float killTime) {
    const Ref<Role> hunter = HunterOf(target_);
    const bool isArmoured = hunter && hunter->ContainBuff(BuffID::NanoArmor);
    if (isArmoured) GameDebug::Log("纳米护甲触发");
    StartKillTimer(isArmoured ? killTime * 1.3f : killTime);
}

void FightingController::StartKillTimer(float seconds) {
    if (killTimer_) return;
    startFireTime = Time::time;
    GameDebug::Log("击杀开始：", startFireTime);
    killTimer_ = Timer::Create(seconds);
    killTimer_->OnComplete.Add([this, target = target_] {
        StopKillTimer();
        OnKillTimerComplete(target);
    });
    killTimer_->Start();
}

void FightingController::StopKillTimer() {
    if (std::shared_ptr<Timer> timer = std::exchange(killTimer_, nullptr)) timer->Dispose();
}

void FightingController::OnKillTimerComplete(const Opponent& target) {
    if (IsFreeze || owner_.isDead()) return;
    GameDebug::Log("最后一击", "人质死亡");
    if (!target || !(target == target_)) return;
    GameDebug::Log("击杀时间结束：", Time::time);
    if (const Ref<Role> hunter = HunterOf(target)) {
        KillHunter(*hunter, &owner_);
    } else if (const Ref<HumanBase> victim = target.ai.As<HumanBase>()) {
        victim->killerAI = &owner_;
    }
}

void FightingController::Pause() {
    if (killTimer_) killTimer_->Pause();
}
void FightingController::UnPause() {
    if (killTimer_) killTimer_->Resume();
}

// ---- Turning the chest to the target ----

void FightingController::RegistRotation() {
    if (Ref<GamePlay> gamePlay = GamePlay::Instance())
        gamePlay->OnGameLateUpdate.Add(this, &FightingController::TurnChestToTarget);
}
void FightingController::UnRegistRotation() {
    if (Ref<GamePlay> gamePlay = GamePlay::Instance())
        gamePlay->OnGameLateUpdate.Remove(this, &FightingController::TurnChestToTarget);
}

void FightingController::UpDateChestRotation(bool reset) {
    const Ref<HumanView> view = owner_.humanView();
    if (!view || !view->ChestPoint || !target_) return;
    const Ref<AITransform> targetView = target_.ai ? target_.ai->view() : nullptr;
    if (target_.ai ? !targetView || target_.ai->isDead() : target_.hunter->isDead()) return;
    const Vector3 aimPoint =
        target_.ai ? targetView->transform->Position() : target_.hunter->GetChestPoint()->Position();

    Vector3 toTarget = aimPoint - view->transform->Position();
    toTarget.y = 0;
    if (glm::length(toTarget) < 0.01f) return;
    view->transform->SetForward(toTarget);
    // The body faces the target by now, so the chest only has to turn up or down.
    const Ref<Transform> chest = view->ChestPoint;
    const Vector3 chestToAim = aimPoint - chest->Position();
    const float pitch =
        reset ? 0
              : glm::degrees(std::atan2(chestToAim.y, glm::length(Vector3(chestToAim.x, 0, chestToAim.z))));
    chest->SetRotation(AngleAxis(-pitch, view->transform->Right()) * chest->Rotation());
}

void FightingController::UpDateChestRotationPVP() {
    const Ref<HumanView> view = owner_.humanView();
    if (!IsFreeze && view && view->ChestPoint && !owner_.isDead() && target_) animingBase += Time::dt;
}

// ---- Death ----

void FightingController::OnDie(HitMaterial hitMaterial) {
    DieWay = hitMaterial;
    UnRegistRotation();
    ResetAP();
    StopKillTimer();
}

void FightingController::Clear() {
    UnRegistRotation();
    ResetAP();
    foundException = false;
    StopKillTimer();
}

void FightingController::ResetAP() {
    for (AIPointInfo** point : {&currentAP, &LastAP, &nextAP})
        if (AIPointInfo* usedPoint = std::exchange(*point, nullptr))
            usedPoint->positionState = PositionState::UnUsed;
}

} // namespace game
