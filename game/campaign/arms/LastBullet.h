// A visible bullet of the battle's last shot. It hits each target as it passes.
//
//     std::vector<Ref<LastBullet>> bullets = FireLastBullt(*gun, shots);
//     for (auto& bullet : bullets) bullet->SetMove(40);
#pragma once

#include "engine/scene/Component.h"
#include "game/campaign/arms/BulletInfo.h"
#include "game/core/Common.h"

namespace game {

class FieldGun;

class LastBullet : public Component {
  public:
    void Fire(BulletInfo info, Ref<IHitObject> ignoredObject);
    // Lets it hurt animals, with this share of the gun's damage. People are always hurt.
    void SetShooter(FieldGun& gun, float damageFraction);
    void SetMove(float moveSpeed); // metres per second of game time
    void OnUpdate() override;
    void OnLateUpdate() override;
    REFLECT(LastBullet, Component)

  private:
    BulletInfo bulletInfo_;         // whom it hits, and where it ends
    Ref<IHitObject> ignoredObject_; // the bullet passes through it
    Ref<FieldGun> gun_;
    float damageFraction_ = 1;
    size_t nextTargetIndex_ = 0;
    Vector3 startPosition_{0}, flightDirection_{0};
    float moveSpeed_ = 0;
};

// Returns the shot to show: one with `isLastArrow`, or else the last one that hits a target of the node's
// task (`isKey`). Null if there is none.
const BulletInfo* MainShot(const std::vector<BulletInfo>& shots);

// Freezes everybody, and puts the bullets at the muzzle, where they wait for `SetMove`. The first one in
// the result is the `MainShot`, for a scene that follows it. The hunter is hidden after four seconds.
std::vector<Ref<LastBullet>> FireLastBullt(FieldGun& gun, const std::vector<BulletInfo>& shots);

} // namespace game
