// Interfaces between bullets and what they can hit.
#pragma once

#include <string>
#include <vector>

#include "engine/physics/Physics.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

class IRole;
enum class KillWay : int32_t; // campaign/levels/KillWay.h

REFLECT_ENUM(HitMaterial, ArmL, ArmR, Arm, Head, Armor, Can, Wall, Rope, LegL, Leg, Body, LegR, CargoBox, UAV,
             Bomb, None, EyeL, EyeR)

class IHitObject;

class IAttackObject {
  public:
    virtual ~IAttackObject() = default;
    Vector3 velocity{0};

    // ---- Not used in a hunt ----
    bool isTarget = false;
    // Called with the objects that it has hit.
    virtual void OnAttack(const RayHit&, const std::vector<Ref<IHitObject>>&) {}
    virtual void Fire(Vector3 /*origin*/, Vector3 /*direction*/, float /*speed*/, float /*gravity*/) {}
};

// An arrow of the campaign's bows.
class IArrow : public IAttackObject {
  public:
    bool isDouble = false; // doubles its damage
};

// One shot. Exists only while its hit is resolved.
class Bullet : public Object, public IAttackObject {
  public:
    static constexpr float kSpeed = 100;
    Bullet(Ref<IRole> shooter, Vector3 direction) : owner(shooter) { velocity = direction * kSpeed; }

    const Ref<IRole> owner;
};

// A special way to kill that earns a bonus. The hunt has none.
struct KillWayInfo {
    std::string name;
    int32_t bonus = 0, order = 0;
    KillWay killWay{};
};

class IHitObject {
  public:
    virtual ~IHitObject() = default;
    // Shows and plays the effects of the hit. `AIBase::Hurt` then does the damage.
    virtual void OnHit(Bullet& bullet, const RayHit& hit) = 0;
    virtual Ref<Collider> hitCollider() const { return nullptr; }

    HitMaterial hitMaterial{}; // animals use `HuntAnimalPart::PartType` instead
};

} // namespace game
