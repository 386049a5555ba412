// Guns that keep firing while the trigger is held. The spread grows with each shot.
#pragma once

#include "engine/frame/Routine.h"
#include "game/campaign/arms/FieldGun.h"

namespace game {

class RifleGun : public FieldGun {
  public:
    RifleGun(Role& role, game::WeaponInfo& info) : RifleGun(role, info, E_GunType::Rifle, 20, 100) {}
    ~RifleGun() override {
        fireRoutine_.Stop();
        StopFire();
    }
    void Fire(Vector2 screenPoint) override;
    void StopFire() override;

  protected:
    RifleGun(Role& role, game::WeaponInfo& info, E_GunType type, float spreadPerShot, float maxSpread)
        : FieldGun(role, info, type), _FireDiffuse(spreadPerShot), _FireDiffuseMax(maxSpread) {}
    virtual void FireBullet(Vector2 screenPoint);
    void PlayRecoil(); // it lasts until the next shot

  private:
    Routine AutoFire(Vector2 screenPoint);

    const float _FireDiffuse, _FireDiffuseMax; // pixels: growth of the spread per shot, and its maximum
    RoutineHandle fireRoutine_;
    Cancellable triggerPause_; // while pending, it is too soon to pull the trigger again
};

class PistolGun : public RifleGun {
  public:
    PistolGun(Role& role, game::WeaponInfo& info) : RifleGun(role, info, E_GunType::pistol, 20, 100) {}
};

class ShutGun : public RifleGun { // a shotgun
  public:
    ShutGun(Role& role, game::WeaponInfo& info) : RifleGun(role, info, E_GunType::ShotGun, 0, 0) {}

    // The first pellet flies along the aim, and each of the others in its own sector around it.
    static std::vector<Vector3> GetShrapnelDirs(int count, Vector3 aim);
    static Vector3 GetVerticalDir(Vector3 dir); // a horizontal vector at right angles to `dir`

  private:
    void FireBullet(Vector2 screenPoint) override;
};

} // namespace game
