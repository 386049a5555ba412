// The hunt's rifle. Each side has its own; the role's `gun` is the one whose turn it is.
//
//     rifle->OpenScope(12);          // it rises, closes in on 12 degrees and slows the game
//     Hunt().BulletStartPos = crosshair;
//     rifle->Fire(crosshair);        // a bullet flies; `Hunt().OnBulletResult` hears what it did
#pragma once

#include "engine/frame/Timers.h"
#include "game/battle/RecordedPlays.h"
#include "game/gun/GunBase.h"
#include "game/gun/HuntBullet.h"
#include "game/gun/hit/HitResolution.h"

namespace game {

class HunterBulletInfo;
class HunterWeaponInfo;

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

    void CloseAim(); // and the view stays as close as it is

    // ---- The shot ----
    void Fire(Vector2 screenPoint) override;
    // From now on each shot is this recorded one: it flies its time, and nothing is computed anew.
    void AiFire(const BRCalcInfo& calc, const BRShootInfo& shoot);

  private:
    void ChangeAimFOV(float value, float seconds) override;
    void ChangeAimFOV(float value, bool openCloseAim, bool realTime, bool realFov, float seconds) override;
    void OnPlayerAddBuff(Ref<Buff> buff) override;
    void OnPlayerRemoveBuff(Ref<Buff> buff) override;
    void FireBullets();
    void OnFireEffect();
    void WorkBolt();

    void OnHit(const std::optional<RayHit>& hit);

    ArrivedShot shot_; // the one that flies
    HitResolution hits_;
    engine::Cancellable closed_, past_;
};

} // namespace game
