// The hunter's figure in the scene. There is only one: it holds the rifle of the side whose turn it is. It
// exists from a battle's first step to its end, also as `Player::player->role`.
//
//     if (role->AddBuff(BuffID::GunFire)) …; // null if this state can't begin now
#pragma once

#include <functional>

#include "game/gun/GunBase.h"
#include "game/world/role/Buff.h"
#include "game/world/role/IRole.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace engine {
class NavAgent;
}

namespace game {

class AIBase;
class HunterBulletInfo;
class SniperGunHunt;

class Role : public Component, public IRole {
  public:
    // ---- The gun ----
    std::shared_ptr<GunBase> gun;                     // null if the weapon's type is unknown
    std::shared_ptr<SniperGunHunt> HuntRifle() const; // null if `gun` isn't a rifle of the hunt
    // Replaces `gun` with a new gun. To switch back, keep the old one and assign it again.
    void ChangeToWeapon(WeaponInfo& weapon);
    // Does nothing unless `gun` is a rifle of the hunt.
    void ChangeBullet(const HunterBulletInfo* bullet, float speed);

    // ---- States ----
    std::shared_ptr<Buff> AddBuff(BuffID id, float seconds = 0);
    bool RemoveBuff(BuffID id);
    bool ContainBuff(BuffID id) const;
    std::shared_ptr<Buff> GetBuff(BuffID id) const;
    BuffElement& Buffs() { return buffs_; }

    // ---- In the scene ----
    Ref<Transform> headPoint, chestPoint;
    Ref<Transform> gunRoot;    // where the hands hold the gun
    Ref<SceneObject> viewMode; // the hands
    Ref<PlayerCameraCtrl> camera;
    void SetPosDir(Vector3 position, Vector3 degrees); // relative to its parent; ignores the roll angle
    void ShowSelf(bool isVisible);
    void ActiveRenderer(bool isVisible); // like `ShowSelf`, but the animations go on

    // These two prepare the graphics for the first look through the scope and for the first shot, so that
    // neither stutters. Call them behind the loading screen.
    void WarmUpScope();
    void WarmUpShot();

    Ref<Transform> view() const override { return transform; }
    Ref<Transform> GetHeadPoint() const override { return headPoint; }
    Ref<Transform> GetChestPoint() const override { return chestPoint; }
    bool isDead() const override { return isDead_; }
    void SetDead(bool dead);
    Event<bool> OnIsDeadChanged; // raised by every `SetDead`, even without a change

    void Dispose() { isDisposed_ = true; } // ignores buffs from now on
    void OnDestroyed() override;

    // ---- For campaign/ ----
    float hp = 100;
    Event<float, float> onHpChanged; // new value, old value
    void ChangeHp(float damage);     // subtracts `damage`; the hunter dies at 0
    void InitBirthProperty();        // alive, with full hit points and without buffs
    void SaveHurtai(Ref<AIBase> killer) { _AIowner = killer; }
    Ref<AIBase> _AIowner; // the AI that killed the hunter
    // Whether the hunter has used the scouting drone in this battle, and then killed with a shot in the head.
    bool usedEagleEye = false, EagleHeadShot = false;
    MaybeRef<SceneObject> eagle, guideMask; // the scouting drone; the mask that a lesson puts over the view
    void SetGuideMask(bool isShown);
    Vector3 shotPoint() const;       // a metre in front of the eyes
    Ref<NavAgent> MoveAgent() const; // null in a duel: only other battles move the hunter
    void LogBuff() const;

    REFLECT(Role, Component, headPoint, chestPoint, gunRoot, viewMode, camera, eagle, guideMask)

  private:
    friend Ref<Role> LoadRole(Ref<SceneObject> parent);
    void Init();
    // Calls `draw` while the camera is zoomed in as through the scope, with the bullet in front of it.
    void DrawInScope(const std::function<void(Camera& scopeCamera, const SceneObject& bullet)>& draw);

    BuffElement buffs_{this};
    std::vector<Ref<Renderer>> renderers_;
    bool isDead_ = false, isDisposed_ = false;
};

// Creates the hunter's figure with the rifle and bullet of the side whose turn it is. Returns null if the
// template is missing.
Ref<Role> LoadRole(Ref<SceneObject> parent);

} // namespace game
