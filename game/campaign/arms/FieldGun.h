// A gun for campaign battles. Its bullets hit at once, it has to be reloaded, and it sways with the arms that
// hold it.
//
//     role->ChangeToWeapon(*weapon); // a "Rifle", a "HandArch" …
//     auto gun = std::dynamic_pointer_cast<FieldGun>(role->gun);
//     gun->Fire(crosshair);          // automatic guns keep firing …
//     gun->StopFire();               // … until the trigger is released
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/Timers.h"
#include "game/campaign/arms/BulletInfo.h"
#include "game/gun/GunBase.h"
#include "game/player/weapons/WeaponInfo.h"

namespace game {

class NodeInfo;

void PlayGunSound(const std::string& name); // on the audio layer of guns

class FieldGun : public GunBase {
  public:
    FieldGun(Role& role, game::WeaponInfo& info, E_GunType type);
    ~FieldGun() override; // ends whatever the gun was doing

    // ---- The trigger ----
    void Fire(Vector2 screenPoint) override = 0;
    // Fires a volley, with one bullet in each direction, and hurts those it hits.
    void FireBullets(const std::vector<Vector3>& directions);
    void ApplyHit(const BulletInfo& shot, size_t targetIndex, float damageFraction);
    // Returns whether a shot there would hit a friend, and raises `Event_PlayerAttackFriend` if so. The gun
    // must not fire then.
    bool JudgeAttackFriend(Vector2 screenPoint) const;

    float GetDamage() const { return TotalProperty(WeaponPropertyType::Damage); }
    float GetStability() const { return TotalProperty(WeaponPropertyType::Stability); }

    // ---- The magazine ----
    void Reload(bool needDelay) override; // also closes the scope until it is done
    float GetReloadTime() const { return TotalProperty(WeaponPropertyType::ReloadTime); }
    float GetShotInterval() const { return TotalProperty(WeaponPropertyType::ShotInterval); }

    // ---- The scope ----
    float GetFov(float fovFraction) const; // in degrees; 1 = without the scope, 0 = its strongest zoom
    float CameraRealFov() const override;
    float holdFovChangeValue = 0; // degrees by which holding the breath narrows the view

    // ---- The arms ----
    void SetMixStateParameter(Vector2 drag) override; // sways the arms, which then return by themselves
    void PlayPlayerAnim(std::shared_ptr<AnimationClip> clip, std::function<void()> onComplete) override;
    void PlayDead(bool) override { blockIdleAnim_ = true; } // stops the sway until the next node

    // ---- Phone and drone (Gadgets.cpp) ----
    std::shared_ptr<AnimationClip> takePhone, putDownPhone, wurenji; // null: the action is done at once
    Ref<SceneObject> phoneObj; // hidden while the hunter holds the gun; may be null
    void PlayTakePhone();
    void PlayPutDownPhone(); // also takes up the gun again
    // Sends out a drone. Raises `Event_UAVFlyEnd` a second after it is back.
    void PlayTakeUAV(std::function<void()> onDroneBack);
    // Shakes the camera for a moment. If it is shaking already, does nothing and never calls `onDone`.
    Routine CameraShake(Ref<Transform> camera, std::function<void()> onDone);

  protected:
    void OnPlayerAddBuff(Ref<Buff> buff) override;
    void OnPlayerRemoveBuff(Ref<Buff> buff) override;
    void ChangeAimFOV(float degrees, float seconds) override;
    // With `realFov`, `fovOrZoom` is a magnification; see `GunBase`.
    void ChangeAimFOV(float fovOrZoom, bool openCloseAim, bool realTime, bool realFov,
                      float seconds) override;
    void CloseAim();
    void PlayFire(float playbackSpeed); // moves the hands, unless the scope hides them
    Vector3 DirectionThrough(Vector2 screenPoint) const;

  private:
    using Parts = std::map<WeaponPartName, std::shared_ptr<WeaponPartInfo>>;
    static Parts BattleParts(game::WeaponInfo& info);
    float TotalProperty(WeaponPropertyType property) const;

    BulletInfo JudgeRaycastHit(Vector3 direction) const; // what a shot in this direction would hit
    void BulletInfoTakeEffect(const std::vector<BulletInfo>& shots); // applies the hits, and shows tracers
    void PlayShotEffects();
    void ShowTracer(Vector3 tracerEnd);

    void Reload(); // without a delay
    void OnNewNode(const std::shared_ptr<const NodeInfo>&);
    void OnGameUpdate();

    // Calls `nextStep` when this fraction of the clip has played.
    void PlayClipThen(const std::shared_ptr<AnimationClip>& clip, void (FieldGun::*nextStep)(),
                      float clipFraction = 1);
    void ShowPhone();
    void HidePhone();
    void OnPhoneAway();
    void TakeUpGunAgain();
    void OnDroneBack();

    const Parts parts_;
    bool forceCloseAim_ = false; // keeps the scope closed while reloading
    bool blockIdleAnim_ = false; // stops the sway of the arms
    bool isCameraShaking_ = false;
    std::function<void()> onDroneBack_;
    std::shared_ptr<const ClipBlend> swayBlend_;
    Vector2 targetSway_{0}, currentSway_{0};
    Cancellable reloadDelayTimer_, scopeCloseTimer_;
};

} // namespace game
