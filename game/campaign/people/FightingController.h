// How an armed person fights: the target, the places to shoot from, and the seconds until the target is
// killed.
//
//     ctrl.FightingCtrl->SetTarget({.hunter = hunter});
//     ctrl.FightingCtrl->StartRunTimer(); // kills the hunter when the time is up
#pragma once

#include <memory>
#include <vector>

#include "game/campaign/people/AIPerception.h"
#include "game/campaign/people/HumanInfo.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class AIBase;
class HumanBase;
class Role;

// Kills the hunter, however many hit points are left.
void KillHunter(Role& hunter, Ref<AIBase> killer);

// A person or the hunter.
struct Opponent {
    Ref<AIBase> ai;
    Ref<IRole> hunter;
    bool operator==(const Opponent&) const = default;
    explicit operator bool() const { return ai || hunter; }
};

class FightingController : public Object {
  public:
    explicit FightingController(HumanBase& owner);
    ~FightingController() override { Clear(); }

    const Opponent& Target() const { return target_; }
    void SetTarget(const Opponent& target); // cancels the timer for the previous one
    AIPointInfo* currentAP = nullptr;       // the places to shoot from, in the person's level entry
    AIPointInfo *nextAP = nullptr, *LastAP = nullptr;
    std::vector<Ref<AIBase>> AIExceptionList; // what has startled the person
    std::vector<std::shared_ptr<SoundInfo>> SoundExceptionList;
    bool foundException = false;
    bool IsFirstMoveAttackPoint = true;
    std::vector<Ref<Transform>> DeadPoint; // the parts of the body that can be hit
    HitMaterial DieWay{};
    bool IsDefined = false; // true: hits show no blood, and aren't reported by `Bullet::OnAttack`
    bool IsFreeze = false, IsTakeOutWeapon = false;

    // ---- The timer for killing the target ----
    // When the time is up, a hunter dies. A person isn't hurt: only their `killerAI` is set.
    float killTargetTime; // seconds; -1: never
    void StartRunTimer();
    void StartRunTimer(float killTime);
    bool IsKilling() const { return killTimer_ != nullptr; }
    double startFireTime = 0; // when the timer started, in game time
    void Pause();
    void UnPause();

    // ---- Turning the chest to the target ----
    void RegistRotation();
    void UnRegistRotation();
    void UpDateChestRotation(bool reset); // `reset`: turns the whole person, but not the chest up or down
    void UpDateChestRotationPVP(); // doesn't turn the chest, only adds the frame's time to `animingBase`
    float animingBase = 0;

    void OnDie(HitMaterial hitMaterial);
    void OnTaskResult() { StopKillTimer(); }
    void Clear();
    void ResetAP(); // frees the places for others
    void ResetExceptionCondition() { foundException = false; }

  private:
    void StartKillTimer(float seconds);
    void StopKillTimer();
    void OnKillTimerComplete(const Opponent& target);
    void TurnChestToTarget() { UpDateChestRotation(false); }

    HumanBase& owner_;
    Opponent target_;
    std::shared_ptr<Timer> killTimer_;
};

} // namespace game
