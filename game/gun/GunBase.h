// A gun in the hunter's hands: its view, its magazine, and the way to the eye and back.
//
// Scope and trigger are states of the hunter, such as `GunAim`: ask the role for them. A gun that waits for
// its owner's turn hears of them too, but leaves them to the one that `IsActive`.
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
    GunBase(Role& role, WeaponInfo& info, E_GunType type); // its view is there at once
    ~GunBase() override;                                   // the view goes with it

    game::WeaponInfo& WeaponInfo;
    const E_GunType GunType;
    Watched<int> currentBulletCount, maxCount; // in the magazine
    void OnRestart() { currentBulletCount = maxCount; }

    bool IsActive = true;
    void ActiveWeapon(bool active);   // in the hands, or put away
    void ActiveRenderer(bool active); // out of the way of the scope

    Ref<GunView> gunView;
    Ref<ClipPlayer> roleClipPlayer; // of the hands
    using Clip = std::shared_ptr<AnimationClip> FirstGunAnim::*;
    std::shared_ptr<ClipState> Play(Clip clip); // with the hands
    void PlayThenIdle(Clip clip);

    // ---- The scope ----
    // Closes in on so many degrees, and opens the scope if it is shut. The game's time.
    void OpenScope(float degrees, float seconds = 0.1f) { ChangeAimFOV(degrees, seconds); }
    void CloseScope() { ChangeAimFOV(0, true, true, false, 0); } // the view is wide again at once
    // Both leave the scope as it is: a hit is looked at, and the view comes back in real time.
    void LookCloser(float times) { ChangeAimFOV(times, false, true, true, 0); }
    void LookWide(float seconds) { ChangeAimFOV(0, false, true, false, seconds); }
    float sliderFovValue = 0;            // the zoom asked for last; 0: the scope is shut
    virtual float CameraRealFov() const; // degrees that the view comes to

    // ---- The trigger ----
    virtual void Fire(Vector2 /*screenPoint*/) {}

    // ---- Guns of other battles: the hunt's rifle fires once, and is never reloaded ----
    virtual void StopFire() {}
    virtual void Reload(bool /*needDelay*/) {}
    virtual void SetMixStateParameter(Vector2 /*drag*/) {} // the arms lag behind a turn
    virtual void PlayDead(bool) {}
    // How he arrives. Calls back at the end, at once without a clip.
    virtual void PlayPlayerAnim(std::shared_ptr<AnimationClip> clip, std::function<void()> onComplete);

  protected:
    static constexpr float kNormalFov = 60;
    static constexpr Vector3 kHeld{90, 0, 0}; // degrees: it lies along the hands
    void OpenAim();
    virtual void ChangeAimFOV(float value, float seconds) = 0;
    // `realFov`: `value` magnifies, 2 shows 30 degrees; else the view is as wide as that of a gun.
    virtual void ChangeAimFOV(float value, bool openCloseAim, bool realTime, bool realFov, float seconds) = 0;
    virtual void OnPlayerAddBuff(Ref<Buff>) {}
    virtual void OnPlayerRemoveBuff(Ref<Buff>) {}

    const Ref<Role> role;

  private:
    void CreateView();
    std::vector<Ref<Renderer>> renderers_;
};

// By the weapon's type, such as "SniperHunt".
using Guns = Registry<GunBase, Role&, WeaponInfo&>;

} // namespace game
