// How an armed one fights: whom he aims at, from where, and after how many seconds he has hit.
//
//     ctrl.FightingCtrl->SetTarget({.hunter = hunter});
//     ctrl.FightingCtrl->StartRunTimer(); // unless he is stopped, the hunter dies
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

// Whatever he has left, he dies by that person's hand.
void KillHunter(Role& hunter, Ref<AIBase> by);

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
    void SetTarget(const Opponent& target); // whoever he was about to hit lives
    AIPointInfo* currentAP = nullptr;       // his places to shoot from: of his own entry in the level
    AIPointInfo *nextAP = nullptr, *LastAP = nullptr;
    std::vector<Ref<AIBase>> AIExceptionList; // what has startled him
    std::vector<std::shared_ptr<SoundInfo>> SoundExceptionList;
    bool foundException = false;
    bool IsFirstMoveAttackPoint = true;
    std::vector<Ref<engine::Transform>> DeadPoint; // all of him that can be hit
    HitMaterial DieWay{};
    bool IsDefined = false; // hits are seen and told of elsewhere
    bool IsFreeze = false, IsTakeOutWeapon = false;

    // ---- The hit that is to come ----
    float killTargetTime; // seconds; -1: never
    void StartRunTimer();
    void StartRunTimer(float killTime);
    bool IsKilling() const { return timer_ != nullptr; }
    double startFireTime = 0; // of the game, when that began
    void Pause();
    void UnPause();

    // ---- His chest turns to whom he aims at ----
    void RegistRotation();
    void UnRegistRotation();
    void UpDateChestRotation(bool reset);
    void UpDateChestRotationPVP(); // only counts how long he has aimed
    float animingBase = 0;

    void OnDie(HitMaterial by);
    void OnTaskResult() { StopTimer(); }
    void Clear();
    void ResetAP(); // others may take his places
    void ResetExceptionCondition() { foundException = false; }

  private:
    void Run(float seconds);
    void StopTimer();
    void OnKillTimerComplete(const Opponent& target);
    void AimChest() { UpDateChestRotation(false); }

    HumanBase& owner_;
    Opponent target_;
    std::shared_ptr<Timer> timer_;
};

} // namespace game
