// A person who lives in a level. Depending on the level entry, a villager stands, walks from point to point,
// greets others, flees from shots, fights from the given places, or glides through the air.
#pragma once

#include "game/campaign/people/AIPerception.h"
#include "game/campaign/people/HumanBase.h"

namespace game {

class AIWeapon;
class NPCPointEvent;
class Role;

class Villager : public HumanBase {
  public:
    using HumanBase::HumanBase;

    bool IsArmed() const { return !Info.attackPoints.empty() || !Info.weaponPrefabName.empty(); }
    Ref<AIWeapon> Weapon() const { return weapon_; } // null: fights without one
    bool LoadView() override;

    bool LooksForPeople() const override { return !IsArmed(); }
    Ref<AIBase> IsSeeSpecialAI() override; // an unarmed villager nearby, in front of this one; or null
    std::string GetHurtAnim(HitMaterial hitMaterial) const override;

  private:
    // ---- Everyday life; these routines end with the view ----
    Routine RunEverydayLife();
    Routine Patrol();
    Routine Flee(Vector3 soundPosition);
    Routine WalkTo(Vector3 destination, std::string clipName, float speed);
    Routine Glide();

    // ---- A fight (VillagerFight.cpp) ----
    Routine Fight();
    Routine AimAndFire();
    Routine Strike(Ref<Role> hunter);
    Routine ThrowGrenade();
    void CallForHelp();
    void CreateWeapon(); // hidden until the fight, unless the level entry says otherwise
    bool CanFight() const;

    bool IsDisturbed() const { return isDead() || HearsNewSound(); }
    bool HearsNewSound() const;
    bool IsFlying() const;
    bool IsHoldingGun() const; // the weapon is in the hand, and isn't a `CloseWeapon`
    void PlayIdleClip();

    std::shared_ptr<SoundInfo> lastHeardSound_; // the last sound that was reacted to
    size_t nextPatrolPointIndex_ = 0;
    Ref<AIWeapon> weapon_;
    bool hasThrownGrenade_ = false, hasCalledForHelp_ = false;
    bool isSummonedToFight_ = AiInfo.isBeSummoner; // fights without having heard anything
};

} // namespace game
