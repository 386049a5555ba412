// What one ray of a volley meets, the nearest first.
#pragma once

#include <memory>
#include <vector>

#include "game/player/weapons/WeaponProperty.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class AIBase;

class FieldBullet : public Bullet {
  public:
    FieldBullet(Ref<IRole> shooter, float damage, Vector3 direction, WeaponType type)
        : Bullet(shooter, direction), damage(damage) {
        constexpr float kBow = 240;
        if (type == WeaponType::CompositeArch) velocity = direction * kBow;
    }
    const float damage;
};

struct BulletInfo {
    std::shared_ptr<FieldBullet> bullet;
    std::vector<Ref<IHitObject>> targets;
    std::vector<engine::RayHit> raycastHits; // one for each target
    Vector3 endPoint{0};                     // where it stops

    bool isLastArrow = false; // the battle's last shot is seen from `lastIndex` on
    int lastIndex = -1;
};

// Through water and bodies, up to the first wall, shield or ground.
BulletInfo MeetAll(Vector3 origin, Vector3 direction, std::shared_ptr<FieldBullet> bullet);
// Of each creature only the part that was met first stays.
void RemoveRepetHit(BulletInfo& shot);
// Whose part it is; none for a thing.
Ref<AIBase> CreatureOf(const engine::RayHit& hit);

} // namespace game
