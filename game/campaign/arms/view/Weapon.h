// A weapon that the hunter holds as a thing of its own, with parts and movements: bows and crossbows. Guns
// have a `GunView` instead.
//
//     LoadWeapon(info, role, [](Ref<Weapon> weapon) { weapon->LoadWeaponPart(); });
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/campaign/arms/view/PlayerAnimationCtrl.h"
#include "game/core/Common.h"

namespace game {

class BattleTaskInfo;
class Buff;
class IRole;
class Role;
class WeaponInfo;
class WeaponPartInfo;

class WeaponPartObj : public Component { // one part on its model
  public:
    WeaponPartName partName = WeaponPartName::None;
    std::vector<Ref<Transform>> points;
    std::shared_ptr<WeaponPartInfo> info;
    virtual void Init(std::shared_ptr<WeaponPartInfo> part, Weapon& weapon);
    REFLECT(WeaponPartObj, Component, partName, points)
};

class Weapon : public Component {
  public:
    static Ref<Weapon> InHand(); // of the player's role; none with a gun

    // ---- Its model ----
    std::vector<WeaponPartName> partPoints; // that it can carry
    MaybeRef<Transform> parts;              // below this node
    MaybeRef<Component> weaponStar;         // its crosshair
    std::vector<Ref<WeaponPartObj>> weaponPart;

    void Init(Role& holder, WeaponInfo& weapon); // it is in his hands
    virtual void SetWeaponParent(Role& holder);
    virtual void LoadWeaponPart(); // those that have been modelled
    bool HasPart(WeaponPartName part) const;
    virtual void ActiveWeapon(bool active);

    WeaponInfo* info = nullptr;
    Ref<Role> role;
    Ref<IRole> owner() const;
    std::unique_ptr<PlayerAnimationCtrl> animatorCtrl;
    int ArrowCountOnece() const;        // shots at once
    virtual Vector3 GetForward() const; // where he looks
    Vector3 forward{0, 0, 1};           // where it points
    virtual float GetDamage() const { return 0; }

    // ---- Arrows, at the places that his hands have for them ----
    void SetRightHandArrowVisibal(bool show);
    void SetHiddenArrowVisibal(bool show); // of a crossbow; the last of them stays as it is
    void SetWeaponVisibal(bool show);      // all that he holds, but for what hangs on his belt

    // ---- What a kind of weapon may answer ----
    virtual void InitLasArrow() {}
    virtual void LoadRolePart() {}
    virtual void OnPlayerAddBuff(Ref<Buff>) {}
    virtual void OnPlayerRemoveBuff(Ref<Buff>) {}
    virtual void FireDown() {}
    virtual void FireUp() {}
    virtual void FireContinue(float /*seconds*/) {}
    virtual void Fire() {}
    virtual void RefreshArrow() {}
    virtual void ReloadArrow(bool /*byItself*/) {}
    virtual void EquipNewArrow() {}
    virtual void RestartGame() {}
    virtual void OnPauseGame() {}
    virtual void OnTaskResult(bool /*result*/) {}

    void OnUpdate() override;
    void OnDestroyed() override;

    REFLECT(Weapon, Component, partPoints, parts, weaponStar)

  private:
    void OnGunTaken(); // he has no hand left for this
};

// In a later frame. A weapon without a model is marked as such, and nobody is called.
void LoadWeapon(WeaponInfo& weapon, Role& holder, std::function<void(Ref<Weapon>)> callback);

} // namespace game
