// The rifle of the hunt. Each side has its own; `Role::gun` is that of the side whose turn it is.
//
//     rifle->OpenScope(12);          // raises the rifle, zooms to 12 degrees and slows the game
//     Hunt().BulletStartPos = crosshair;
//     rifle->Fire(crosshair);        // the result goes to `Hunt().OnBulletResult`
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/Timers.h"
#include "game/battle/RecordedPlays.h"
#include "game/gun/GunBase.h"
#include "game/gun/HuntBullet.h"
#include "game/gun/hit/HitResolution.h"

namespace game {

class HunterBulletInfo;
class HunterWeaponInfo;

// Turns the hunter towards `point`. Turns at once if `seconds` is no longer than a frame.
Routine AimToPoint(Ref<Role> hunter, Vector3 point, float seconds);

class SniperGunHunt : public GunBase {
  public:
    SniperGunHunt(Role& role, game::WeaponInfo& info); // throws if `info` isn't a rifle of the hunt
    ~SniperGunHunt() override;

    game::HunterWeaponInfo& HunterWeaponInfo;

    // ---- The bullet ----
    // Also fills the magazine. If `bulletInfo` is null or names no model, loads the plain bullet and leaves
    // the magazine as it is.
    void ChangeBullet(const HunterBulletInfo* bulletInfo, float speed);
    Ref<game::HuntBullet> HuntBullet; // reused for all shots; hidden between them
    bool IsBulletFly = false;         // until the match has processed the result

    void CloseAim();  // lowers the rifle, but doesn't zoom out
    void ResetView(); // puts the rifle back to its usual angle in the hands

    // ---- The shot ----
    void Fire(Vector2 screenPoint) override;
    // Makes `Fire` replay `recordedShot` from now on, with the same flight time, and with `recordedResult` as
    // its result.
    void AiFire(const BRCalcInfo& recordedResult, const BRShootInfo& recordedShot);

    // ---- Turning without a touch; not used in a player's hunt (Turning.cpp) ----
    void AimToPoint(Vector3 point, float seconds);
    // Makes the view follow `target` until it is destroyed; null stops it. The HUD must not lock on an animal
    // at the same time.
    void LockTarget(Ref<Transform> target);
    // How quickly the view follows `target`. The current speed, `_AngleSpeed`, approaches `_TargetSpeed` by
    // `addSpeed` per 1/60 second.
    float _AngleSpeed = 10, _TargetSpeed = 60;
    float addSpeed = 0.05f;

  private:
    void ChangeAimFOV(float degrees, float seconds) override;
    void ChangeAimFOV(float fovOrZoom, bool openCloseAim, bool realTime, bool realFov,
                      float seconds) override;
    void OnPlayerAddBuff(Ref<Buff> buff) override;
    void OnPlayerRemoveBuff(Ref<Buff> buff) override;
    void FireBullets();
    void OnFireEffect(); // plays the sounds of a shot, and vibrates
    void PlayBoltAnimation();

    void OnHit(const std::optional<RayHit>& hit); // the bullet's flight has ended
    void FollowTarget();

    ArrivedShot shot_; // in flight, or the last one
    HitResolution hitResolution_;
    Cancellable scopeClosedTimer_; // the rifle has been lowered
    Cancellable fullSpeedTimer_;   // the bullet has passed all animals
    Ref<Transform> followedTarget_;
    RoutineHandle aimToPointRoutine_;
};

} // namespace game
