// The hunter in the scene, who holds the rifle of whoever's turn it is. There is one from a battle's first
// step to its end, also at `Player::player->role`.
//
//     if (role->AddBuff(BuffID::GunFire)) …; // a state that may not begin now gives none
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

using engine::NavAgent;
class AIBase;
class HunterBulletInfo;
class SniperGunHunt;

class Role : public Component, public IRole {
  public:
    // ---- The gun ----
    std::shared_ptr<GunBase> gun;                     // after each of these calls it is complete, or none
    std::shared_ptr<SniperGunHunt> HuntRifle() const; // none with another gun in his hands
    void ChangeToWeapon(WeaponInfo& weapon);          // a new one; whoever wants the last one again keeps it
    void ChangeBullet(const HunterBulletInfo* bullet, float speed); // of the hunt's rifle

    // ---- States ----
    std::shared_ptr<Buff> AddBuff(BuffID id, float seconds = 0);
    bool RemoveBuff(BuffID id);
    bool ContainBuff(BuffID id) const;
    std::shared_ptr<Buff> GetBuff(BuffID id) const;
    BuffElement& Buffs() { return buffs_; }

    // ---- In the scene ----
    Ref<Transform> headPoint, chestPoint;
    Ref<Transform> gunRoot;    // in the hands
    Ref<SceneObject> viewMode; // the hands
    Ref<PlayerCameraCtrl> camera;
    void SetPosDir(Vector3 position, Vector3 degrees); // below the start rig; he never leans to a side
    void ShowSelf(bool show);
    void ActiveRenderer(bool active); // as above, but he goes on moving

    // These draw once, unseen, what the first look through the scope and the first shot need. For the loading
    // screen.
    void WarmUpScope();
    void WarmUpShot();

    Ref<Transform> view() const override { return transform; }
    Ref<Transform> GetHeadPoint() const override { return headPoint; }
    Ref<Transform> GetChestPoint() const override { return chestPoint; }
    bool isDead() const override { return dead_; }
    void SetDead(bool dead);
    engine::Event<bool> OnIsDeadChanged; // raised with each write

    void Dispose() { disposed_ = true; } // from now on he takes no states
    void OnDestroyed() override;

    // ---- For campaign/ ----
    float hp = 100;
    engine::Event<float, float> onHpChanged; // what he has now, and had before
    void ChangeHp(float value);              // he loses so much; without any left he is dead
    void InitBirthProperty();                // alive and unhurt, in no state
    void SaveHurtai(Ref<AIBase> ai) { _AIowner = ai; }
    Ref<AIBase> _AIowner;                             // who killed him
    bool usedEagleEye = false, EagleHeadShot = false; // in this battle
    MaybeRef<SceneObject> eagle, guideMask; // a drone that he sends out; what a lesson covers his view with
    void SetGuideMask(bool show);
    Vector3 shotPoint() const;       // a metre before his eyes
    Ref<NavAgent> MoveAgent() const; // none: he doesn't find a way by himself
    void LogBuff() const;

    REFLECT(Role, Component, headPoint, chestPoint, gunRoot, viewMode, camera, eagle, guideMask)

  private:
    friend Ref<Role> LoadRole(Ref<SceneObject> parent);
    void Init();
    void DrawInScope(const std::function<void(Camera& eye, const SceneObject& bullet)>& draw);

    BuffElement buffs_{this};
    std::vector<Ref<Renderer>> renderers_;
    bool dead_ = false, disposed_ = false;
};

// Brings him into the scene with the rifle and the bullet of whoever's turn it is. None without his template.
Ref<Role> LoadRole(Ref<SceneObject> parent);

} // namespace game
