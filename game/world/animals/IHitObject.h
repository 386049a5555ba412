// What a bullet can hit, and the bullet as whoever is hit sees it.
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

    // ---- Not asked in a hunt ----
    bool isTarget = false;
    virtual void OnAttack(const engine::RayHit&, const std::vector<Ref<IHitObject>>&) {} // it has hit these
    virtual void Fire(Vector3 /*origin*/, Vector3 /*direction*/, float /*speed*/, float /*gravity*/) {}
};

// An older one, of bows.
class IArrow : public IAttackObject {
  public:
    bool isDouble = false; // it hurts twice as much
};

// One shot, for as long as its hit is worked out.
class Bullet : public engine::Object, public IAttackObject {
  public:
    static constexpr float kSpeed = 100;
    Bullet(Ref<IRole> shooter, Vector3 direction) : owner(shooter) { velocity = direction * kSpeed; }

    const Ref<IRole> owner;
};

// Names a kill, for a bonus. No kill of the hunt has a name.
struct KillWayInfo {
    std::string name;
    int32_t bonus = 0, order = 0;
    KillWay killWay{};
};

class IHitObject {
  public:
    virtual ~IHitObject() = default;
    // What is seen and heard of the hit. What it does to the animal follows by `AIBase::Hurt`.
    virtual void OnHit(Bullet& attack, const engine::RayHit& hit) = 0;
    virtual Ref<engine::Collider> hitCollider() const { return nullptr; }

    HitMaterial hitMaterial{}; // animals tell their parts by `HuntAnimalPart::PartType` instead
};

} // namespace game
