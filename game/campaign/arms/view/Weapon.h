// A bow or crossbow in the hunter's hands, with its parts and animations. Guns have a `GunView` instead.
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

class WeaponPartObj : public Component { // a part on the weapon's model
  public:
    WeaponPartName partName = WeaponPartName::None;
    std::vector<Ref<Transform>> points;
    std::shared_ptr<WeaponPartInfo> info;
    virtual void Init(std::shared_ptr<WeaponPartInfo> part, Weapon& weapon);
    REFLECT(WeaponPartObj, Component, partName, points)
};

class Weapon : public Component {
  public:
    static Ref<Weapon> InHand(); // the player's; null if they hold a gun

    // ---- Its model ----
    std::vector<WeaponPartName> partPoints; // slots for parts
    MaybeRef<Transform> parts;              // parent of the parts
    MaybeRef<Component> weaponStar;         // its crosshair
    std::vector<Ref<WeaponPartObj>> weaponPart;

    void Init(Role& holder, WeaponInfo& weaponInfo); // call it when the hunter holds the weapon
    virtual void SetWeaponParent(Role& holder);
    virtual void LoadWeaponPart(); // skips parts without a model
    bool HasPart(WeaponPartName part) const;
    virtual void ActiveWeapon(bool isActive);

    WeaponInfo* info = nullptr;
    Ref<Role> role;
    Ref<IRole> owner() const;
    std::unique_ptr<PlayerAnimationCtrl> animatorCtrl;
    int ArrowCountOnece() const;        // arrows per shot
    virtual Vector3 GetForward() const; // where the hunter looks
    Vector3 forward{0, 0, 1};           // where the weapon points
    virtual float GetDamage() const { return 0; }

    // ---- Arrows, at their places on the hunter's hands ----
    void SetRightHandArrowVisibal(bool isShown);
    void SetHiddenArrowVisibal(bool isShown); // for `WeaponType::Hidden`: all arrows but the last
    // Shows or hides everything that the hunter holds, and the objects on the belt, except those with the
    // names "Other" and "Eagle".
    void SetWeaponVisibal(bool isShown);

    // ---- For subclasses ----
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
    void OnGunTaken(); // destroys this, because the hunter now holds a gun
};

// Calls back in a later frame. If the weapon has no model, marks it with `OwnState::NoPrefab` and never calls
// back.
void LoadWeapon(WeaponInfo& weaponInfo, Role& holder, std::function<void(Ref<Weapon>)> onLoaded);

} // namespace game
