// The hunt's rifle. Each side has its own; the role's `gun` is the one whose turn it is.
//
//     rifle->OpenScope(12);          // it rises, closes in on 12 degrees and slows the game
//     Hunt().BulletStartPos = crosshair;
//     rifle->Fire(crosshair);        // a bullet flies; `Hunt().OnBulletResult` hears what it did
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

// Turns him to that point; at once within a frame.
engine::Routine AimToPoint(Ref<Role> hunter, Vector3 point, float seconds);

class SniperGunHunt : public GunBase {
  public:
    SniperGunHunt(Role& role, game::WeaponInfo& info); // a weapon that is one of the hunt's rifles
    ~SniperGunHunt() override;

    game::HunterWeaponInfo& HunterWeaponInfo;

    // ---- The bullet ----
    // Fills the magazine, too. Without a bullet or its model, there is a plain one, and the magazine stays.
    void ChangeBullet(const HunterBulletInfo* info, float speed);
    Ref<game::HuntBullet> HuntBullet; // one for all shots, hidden between them
    bool IsBulletFly = false;         // until the match has taken the result

    void CloseAim();  // and the view stays as close as it is
    void ResetView(); // it lies in his hands as when he took it

    // ---- The shot ----
    void Fire(Vector2 screenPoint) override;
    // From now on each shot is this recorded one: it flies its time, and nothing is computed anew.
    void AiFire(const BRCalcInfo& calc, const BRShootInfo& shoot);

    // ---- Turning by itself, which no hunt asks for (Turning.cpp) ----
    void AimToPoint(Vector3 point, float seconds); // the hunter turns there
    // The view follows it until it goes, or none is given. Not beside the HUD's own lock on an animal.
    void LockTarget(Ref<Transform> target);
    float _AngleSpeed = 10, _TargetSpeed = 60; // how fast it follows, and will
    float addSpeed = 0.05f;                    // from the one to the other, in a sixtieth of a second

  private:
    void ChangeAimFOV(float value, float seconds) override;
    void ChangeAimFOV(float value, bool openCloseAim, bool realTime, bool realFov, float seconds) override;
    void OnPlayerAddBuff(Ref<Buff> buff) override;
    void OnPlayerRemoveBuff(Ref<Buff> buff) override;
    void FireBullets();
    void OnFireEffect();
    void WorkBolt();

    void OnHit(const std::optional<RayHit>& hit);
    void FollowTarget();

    ArrivedShot shot_; // the one that flies
    HitResolution hits_;
    engine::Cancellable closed_, past_;
    Ref<Transform> target_;
    engine::RoutineHandle turning_;
};

} // namespace game
