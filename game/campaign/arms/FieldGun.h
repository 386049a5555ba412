// A gun of a battle that isn't a duel: it hits at once, it is reloaded, and it sways with the arms that hold
// it.
//
//     role->ChangeToWeapon(*weapon); // a "Rifle", a "HandArch" …
//     auto gun = std::dynamic_pointer_cast<FieldGun>(role->gun);
//     gun->Fire(crosshair);          // an automatic one goes on …
//     gun->StopFire();               // … until the trigger is let go
#pragma once

#include "engine/frame/Timers.h"
#include "game/campaign/arms/BulletInfo.h"
#include "game/gun/GunBase.h"
#include "game/player/weapons/WeaponInfo.h"

namespace game {

class NodeInfo;

REFLECT_ENUM(E_GunType, Default, Sniper, Rifle, ShotGun, pistol, SniperHunt)

class FieldGun : public GunBase {
  public:
    FieldGun(Role& role, game::WeaponInfo& info, E_GunType type);
    ~FieldGun() override; // whatever it was doing ends

    const E_GunType GunType;

    // ---- The trigger ----
    void Fire(Vector2 screenPoint) override = 0;
    virtual void StopFire() {}
    // One volley, a ray for each direction. Who is hit bleeds, and is hurt.
    void FireBullets(const std::vector<Vector3>& directions);
    // Whether that shot would meet a friend; who aims at one is told so, and the gun stays silent.
    bool JudgeAttackFriend(Vector2 screenPoint) const;

    // ---- The magazine ----
    void Reload(bool needDelay); // the scope shuts meanwhile
    float GetReloadTime() const { return Property(WeaponPropertyType::ReloadTime); }
    float GetShotInterval() const { return Property(WeaponPropertyType::ShotInterval); }

    // ---- The scope: as wide as a look without it at 1, as narrow as it gets at 0 ----
    float GetFov(float value) const;
    float holdFovChangeValue = 0; // degrees closer while he holds his breath

    // ---- The arms ----
    void SetMixStateParameter(Vector2 drag); // they lag behind a turn, and come back by themselves
    // How he arrives. Calls back at the end, at once without a clip.
    void PlayPlayerAnim(std::shared_ptr<AnimationClip> clip, std::function<void()> onComplete);
    void PlayDead(bool) { blockIdleAnim_ = true; } // they sway no more, until a node begins

  protected:
    void OnPlayerAddBuff(Ref<Buff> buff) override;
    void OnPlayerRemoveBuff(Ref<Buff> buff) override;
    void ChangeAimFOV(float value, float seconds) override;
    void ChangeAimFOV(float value, bool openCloseAim, bool realTime, bool realFov, float seconds) override;
    void CloseAim();
    void PlayFire(float speed); // with the hands, unless they are hidden behind the scope
    Vector3 DirectionThrough(Vector2 screenPoint) const;

  private:
    using Parts = std::map<WeaponPartName, std::shared_ptr<WeaponPartInfo>>;
    static Parts PartsInHand(game::WeaponInfo& info);
    float Property(WeaponPropertyType property) const;

    BulletInfo JudgeRaycastHit(Vector3 direction) const;
    void BulletInfoTakeEffect(const std::vector<BulletInfo>& shots);
    void Hurt(const BulletInfo& shot, size_t target, float share);
    void PlayShot();
    void FlyTracer(Vector3 to);

    void Reload();
    float Fov() const;
    void OnNode(const std::shared_ptr<const NodeInfo>&);
    void OnGameUpdate();

    const Parts parts_;
    bool forceCloseAim_ = false, blockIdleAnim_ = false;
    std::shared_ptr<const engine::ClipBlend> sway_;
    Vector2 drag_{0}, swayed_{0};
    engine::Cancellable preReload_, closed_;
};

} // namespace game
