// The hits of one bullet of a volley, the nearest first.
#pragma once

#include <memory>
#include <vector>

#include "game/player/weapons/WeaponProperty.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class AIBase;

class FieldBullet : public Bullet {
  public:
    FieldBullet(Ref<IRole> shooter, float damage, Vector3 direction, WeaponType weaponType)
        : Bullet(shooter, direction), damage(damage) {
        constexpr float kArrowSpeed = 240;
        if (weaponType == WeaponType::CompositeArch) velocity = direction * kArrowSpeed;
    }
    const float damage;
};

struct BulletInfo {
    std::shared_ptr<FieldBullet> bullet;
    std::vector<Ref<IHitObject>> targets;
    std::vector<RayHit> raycastHits; // one for each target
    Vector3 endPoint{0};             // where the bullet stops

    bool isLastArrow = false; // the cut scene of the last shot follows this bullet
    int lastIndex = -1;       // unused
};

// Follows the bullet through water and bodies, up to the first wall, shield or ground.
BulletInfo TraceBullet(Vector3 origin, Vector3 direction, std::shared_ptr<FieldBullet> bullet);
// Keeps only the first hit on each person or animal.
void RemoveRepetHit(BulletInfo& shot);
// Returns the person or animal that was hit, or null for a thing.
Ref<AIBase> CreatureOf(const RayHit& hit);

} // namespace game
