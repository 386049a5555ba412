// The last shot of a battle, seen on its way: each bullet flies for itself, and hits as it passes.
//
//     std::vector<Ref<LastBullet>> flying = FireLastBullt(*gun, shots);
//     for (auto& each : flying) each->SetMove(40);
#pragma once

#include "engine/scene/Component.h"
#include "game/campaign/arms/BulletInfo.h"
#include "game/core/Common.h"

namespace game {

class FieldGun;

class LastBullet : public Component {
  public:
    void Fire(BulletInfo info, Ref<IHitObject> ignore);
    void ShotBy(FieldGun& gun, float share); // whose damage it does then; else it only touches
    void SetMove(float moveSpeed);           // metres a second of the game's time
    void OnUpdate() override;
    void OnLateUpdate() override;
    REFLECT(LastBullet, Component)

  private:
    BulletInfo bulletInfo_;
    Ref<IHitObject> ignoreObj_;
    Ref<FieldGun> gun_;
    float share_ = 1;
    size_t index_ = 0; // the next one to pass
    Vector3 startPos_{0}, dir_{0};
    float moveSpeed_ = 0;
};

// The shot that counts: one that is marked, or the last that meets somebody who does.
const BulletInfo* MainShot(const std::vector<BulletInfo>& shots);

// Everybody stands still, and the hunter is hidden after four seconds. The bullets hang before the muzzle
// until they are set in motion. The first is the one that counts, for a scene that follows it.
std::vector<Ref<LastBullet>> FireLastBullt(FieldGun& gun, const std::vector<BulletInfo>& shots);

} // namespace game
