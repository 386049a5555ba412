// Base class of the guns that the hunter holds: the model, the magazine and the scope.
//
// Whether the scope is open or a shot is being fired is stored in the role's buffs, such as `GunAim`. Every
// gun is notified of all buffs, even while the other side's gun is in use, so subclasses must check
// `IsActive`.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/render/Renderer.h"
#include "game/core/Registry.h"
#include "game/gun/GunView.h"
#include "game/world/Watched.h"

namespace game {

class Buff;
class Role;
class WeaponInfo;

REFLECT_ENUM(E_GunType, Default, Sniper, Rifle, ShotGun, pistol, SniperHunt)

class GunBase : public Object {
  public:
    GunBase(Role& role, WeaponInfo& info, E_GunType type); // creates `gunView`; throws if there is no model
    ~GunBase() override;

    game::WeaponInfo& WeaponInfo;
    const E_GunType GunType;
    Watched<int> currentBulletCount, maxCount; // in the magazine
    void OnRestart() { currentBulletCount = maxCount; }

    bool IsActive = true;
    void ActiveWeapon(bool isVisible);   // shows or hides the gun
    void ActiveRenderer(bool isVisible); // hides the gun behind the open scope; its animations go on

    Ref<GunView> gunView;
    Ref<ClipPlayer> roleClipPlayer; // plays the clips of the hands
    using Clip = std::shared_ptr<AnimationClip> FirstGunAnim::*;
    std::shared_ptr<ClipState> Play(Clip clip); // a clip of the hands
    void PlayThenIdle(Clip clip);

    // ---- The scope ----
    // Zooms to a field of view of `degrees` within `seconds` of game time. Opens the scope if it is closed.
    void OpenScope(float degrees, float seconds = 0.1f) { ChangeAimFOV(degrees, seconds); }
    void CloseScope() { ChangeAimFOV(0, true, true, false, 0); } // lowers the gun and zooms out at once
    // These two zoom in on a hit, and out again in real time. They neither open nor close the scope.
    void LookCloser(float magnification) { ChangeAimFOV(magnification, false, true, true, 0); }
    void LookWide(float seconds) { ChangeAimFOV(0, false, true, false, seconds); }
    // The zoom requested last: in degrees, or the magnification if it was `LookCloser`. 0 = none.
    float sliderFovValue = 0;
    virtual float CameraRealFov() const; // field of view after the zoom, in degrees

    // ---- The trigger ----
    virtual void Fire(Vector2 /*screenPoint*/) {}

    // ---- For the guns of other battles. The hunt's rifle fires single shots and is never reloaded ----
    virtual void StopFire() {}
    virtual void Reload(bool /*needDelay*/) {}
    virtual void SetMixStateParameter(Vector2 /*drag*/) {} // lets the arms lag behind when the view turns
    virtual void PlayDead(bool) {}
    // Plays the hunter's entrance. Calls `onComplete` at its end, or at once if `clip` is null.
    virtual void PlayPlayerAnim(std::shared_ptr<AnimationClip> clip, std::function<void()> onComplete);

  protected:
    static constexpr float kNormalFov = 60;
    static constexpr Vector3 kHoldAngles{90, 0, 0}; // degrees; aligns the gun with the hands
    void OpenAim();
    virtual void ChangeAimFOV(float degrees, float seconds) = 0;
    // Stores `fovOrZoom` in `sliderFovValue`. With `realFov`, it is a magnification: 2 gives a field of view
    // of 30 degrees. Otherwise, `CameraRealFov()` computes the field of view from it. With `openCloseAim`,
    // also opens the scope, or closes it for a value of 0. With `realTime`, `seconds` are in real time.
    virtual void ChangeAimFOV(float fovOrZoom, bool openCloseAim, bool realTime, bool realFov,
                              float seconds) = 0;
    virtual void OnPlayerAddBuff(Ref<Buff>) {}
    virtual void OnPlayerRemoveBuff(Ref<Buff>) {}

    const Ref<Role> role;

  private:
    void CreateView();
    std::vector<Ref<Renderer>> renderers_;
};

// Creates guns by the weapon's type, such as "SniperHunt".
using Guns = Registry<GunBase, Role&, WeaponInfo&>;

} // namespace game
