// A part of a person that can be hit. Belongs on the object of its collider, below the `HumanView`.
#pragma once

#include "engine/physics/Rigidbody.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class AIBase;

REFLECT_ENUM(Die, Death_Arm_Man, Death_Arm_Women, Death_Chest_Man, Death_Chest_Man1, Death_Chest_Man2,
             Death_Chest_Women, Death_Head_Man, Death_Head_Women, Death_Leg_Man, Death_Leg_Women, Gou_SiWang,
             Mummy_idle, Luotuo_Death, Bear_Death, Cultists_down, Monster_Death, women_jiechiqiangji,
             man_jiechiqiangji, Elephant_siwang, ZombieLleader_Die, Werewolf_Die)

class HumanParticalBase : public Component, public IHitObject {
  public:
    Ref<AIBase> aiBase; // the person
    HitMaterial Part{}; // set in the model; `hitMaterial` is a copy
    Die dieAnim{};
    float hitPercent = 1;               // the part's share of the damage, from the table; unused
    MaybeRef<Rigidbody> ForceRigidbody; // is pushed when the person falls
    virtual bool ignoreBlood() const { return false; }

    void OnHit(Bullet& bullet, const RayHit& hit) override;
    Ref<Collider> hitCollider() const override { return Get<Collider>(); }
    // Called when an arrow has touched this part.
    void OnLastArrowHit(Collider& arrowCollider, const IAttackObject& attacker);
    void LastBulletPlayClothBlood(Vector3 point, Vector3 velocity); // where the bullet leaves the body

    void OnEnabled() override;

    REFLECT(HumanParticalBase, Component, Part, dieAnim, ForceRigidbody)
};

} // namespace game
