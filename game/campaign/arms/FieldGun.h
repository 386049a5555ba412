// A gun of a battle that isn't a duel: it hits at once, it is reloaded, and it sways with the arms that hold
// it.
//
//     role->ChangeToWeapon(*weapon); // a "Rifle", a "HandArch" …
//     auto gun = std::dynamic_pointer_cast<FieldGun>(role->gun);
//     gun->Fire(crosshair);          // an automatic one goes on …
//     gun->StopFire();               // … until the trigger is let go
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/Timers.h"
#include "game/campaign/arms/BulletInfo.h"
#include "game/gun/GunBase.h"
#include "game/player/weapons/WeaponInfo.h"

namespace game {

class NodeInfo;

void PlayGunSound(const std::string& name); // as loud as guns are

class FieldGun : public GunBase {
  public:
    FieldGun(Role& role, game::WeaponInfo& info, E_GunType type);
    ~FieldGun() override; // whatever it was doing ends

    // ---- The trigger ----
    void Fire(Vector2 screenPoint) override = 0;
    // One volley, a ray for each direction. Who is hit bleeds, and is hurt.
    void FireBullets(const std::vector<Vector3>& directions);
    void Strike(const BulletInfo& shot, size_t target, float share); // of the gun's damage
    // Whether that shot would meet a friend; who aims at one is told so, and the gun stays silent.
    bool JudgeAttackFriend(Vector2 screenPoint) const;

    float GetDamage() const { return Property(WeaponPropertyType::Damage); }
    float GetStability() const { return Property(WeaponPropertyType::Stability); }

    // ---- The magazine ----
    void Reload(bool needDelay) override; // the scope shuts meanwhile
    float GetReloadTime() const { return Property(WeaponPropertyType::ReloadTime); }
    float GetShotInterval() const { return Property(WeaponPropertyType::ShotInterval); }

    // ---- The scope: as wide as a look without it at 1, as narrow as it gets at 0 ----
    float GetFov(float value) const;
    float CameraRealFov() const override;
    float holdFovChangeValue = 0; // degrees closer while he holds his breath

    // ---- The arms ----
    void SetMixStateParameter(Vector2 drag) override; // and they come back by themselves
    void PlayPlayerAnim(std::shared_ptr<AnimationClip> clip, std::function<void()> onComplete) override;
    void PlayDead(bool) override { blockIdleAnim_ = true; } // they sway no more, until a node begins

    // ---- What else he takes in his hands (Gadgets.cpp) ----
    std::shared_ptr<AnimationClip> takePhone, putDownPhone, wurenji; // without a clip it is done at once
    Ref<SceneObject> phoneObj;                                       // hidden until then; may be none
    void PlayTakePhone();
    void PlayPutDownPhone(); // and he holds the gun again
    // A drone looks for everybody; `seen` is told when it is back, and Event_UAVFlyEnd a second later.
    void PlayTakeUAV(std::function<void()> seen);
    // For a moment, and never two at a time.
    engine::Routine CameraShake(Ref<Transform> camera, std::function<void()> onDone);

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
    void PlayShot();
    void FlyTracer(Vector3 to);

    void Reload();
    void OnNode(const std::shared_ptr<const NodeInfo>&);
    void OnGameUpdate();

    void PlayThen(const std::shared_ptr<AnimationClip>& clip, void (FieldGun::*next)(), float share = 1);
    void HoldsPhone();
    void PutPhoneAway();
    void PhoneIsAway();
    void HoldsGunAgain();
    void DroneIsBack();

    const Parts parts_;
    bool forceCloseAim_ = false, blockIdleAnim_ = false, shaking_ = false;
    std::function<void()> droneHasSeen_;
    std::shared_ptr<const engine::ClipBlend> sway_;
    Vector2 drag_{0}, swayed_{0};
    engine::Cancellable preReload_, closed_;
};

} // namespace game
