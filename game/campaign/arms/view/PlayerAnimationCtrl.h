// Hands and weapon together: what is asked of the one, the other does, too.
//
//     weapon.animatorCtrl->Play(RoleAnimType::Reload)->SetPlayTime(2).OnComplete([] { … });
#pragma once

#include "game/campaign/arms/view/AnimCtrl.h"

namespace game {

class Role;
class Weapon;
class WeaponInfo;

class RoleAnimCtrl : public AnimCtrlBase {
  public:
    explicit RoleAnimCtrl(Role& role); // his hands
    void InitAnimsData(WeaponType type) override;
    std::shared_ptr<AnimPlay> Play(RoleAnimType type, const std::string& subType, bool force) override;
};

class WeaponAnimCtrl : public AnimCtrlBase {
  public:
    explicit WeaponAnimCtrl(Weapon& weapon);
    void InitAnimsData(WeaponType type) override; // its own states; else those of its kind
};

class PlayerAnimationCtrl : public engine::Object {
  public:
    PlayerAnimationCtrl(Weapon& weapon, const WeaponInfo& info, Role& role);

    const std::unique_ptr<RoleAnimCtrl> RoleCtrl;
    const std::unique_ptr<WeaponAnimCtrl> WeaponCtrl;
    RoleAnimType isPlayingType = RoleAnimType::None; // begun last

    // That of the hands, with the weapon's bound to it. None when the hands have no such state; the weapon
    // moves all the same.
    std::shared_ptr<AnimPlay> Play(RoleAnimType type, const std::string& subType = {}, bool force = false);

    void SetEffectByTimeScale(bool followsTheGame);
    bool effectByTimescale = true;
    void EnableAnim(bool on);
    // Of the hands alone.
    void SetFloat(const std::string& parameter, float value) { RoleCtrl->animator->Set(parameter, value); }
    void SetInteger(const std::string& parameter, int value) {
        SetFloat(parameter, static_cast<float>(value));
    }
    void SetBool(const std::string& parameter, bool value) { SetFloat(parameter, value ? 1 : 0); }

  private:
    void InitAC(const WeaponInfo& info);
};

} // namespace game
