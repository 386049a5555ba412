// Somebody who lives in a level. By his entry there he stands, walks from point to point, greets whom he
// meets, flees from a shot, fights from the places that he is given, or glides through the air.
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
    Ref<AIWeapon> Weapon() const { return weapon_; } // none: he fights with bare hands
    bool LoadView() override;

    bool LooksRound() const override { return !IsArmed(); }
    Ref<AIBase> IsSeeSpecialAI() override; // the next one who stands before him
    std::string GetHurtAnim(HitMaterial part) const override;

  private:
    // ---- His day; each ends with his looks ----
    Routine Live();
    Routine Patrol();
    Routine Flee(Vector3 from);
    Routine WalkTo(Vector3 place, std::string clip, float speed);
    Routine Glide();

    // ---- A fight (VillagerFight.cpp) ----
    Routine Fight();
    Routine AimAndFire();
    Routine Strike(Ref<Role> hunter);
    Routine ThrowGrenade();
    void CallHelp();
    void TakeWeapon(); // it is put away until he needs it, unless his entry says otherwise
    bool CanFight() const;

    bool IsDisturbed() const { return isDead() || Hears(); }
    bool Hears() const;
    bool Flies() const;
    bool HoldsGun() const; // in both hands
    void Rest();

    std::shared_ptr<SoundInfo> heard_; // and has already answered to
    size_t next_ = 0;                  // point of his round
    Ref<AIWeapon> weapon_;
    bool hasThrown_ = false, hasCalled_ = false;
    bool isCalled_ = AiInfo.isBeSummoner; // he comes to fight
};

} // namespace game
