// Animates the hands and the weapon together:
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
    explicit RoleAnimCtrl(Role& role); // the hunter's hands
    void InitAnimsData(WeaponType type) override;
    std::shared_ptr<AnimPlay> Play(RoleAnimType type, const std::string& subType, bool force) override;
};

class WeaponAnimCtrl : public AnimCtrlBase {
  public:
    explicit WeaponAnimCtrl(Weapon& weapon);
    void InitAnimsData(WeaponType type) override; // its own states, or else those of its type
};

class PlayerAnimationCtrl : public Object {
  public:
    PlayerAnimationCtrl(Weapon& weapon, const WeaponInfo& info, Role& role);

    const std::unique_ptr<RoleAnimCtrl> RoleCtrl;
    const std::unique_ptr<WeaponAnimCtrl> WeaponCtrl;
    RoleAnimType isPlayingType = RoleAnimType::None; // the last one that was started

    // Returns the playback of the hands, with the weapon's bound to it. Returns null if the hands have no
    // such state; the weapon still plays its own.
    std::shared_ptr<AnimPlay> Play(RoleAnimType type, const std::string& subType = {}, bool force = false);

    void SetEffectByTimeScale(bool isTimeScaled);
    bool effectByTimescale = true;
    void EnableAnim(bool isEnabled);
    // These only set the parameters of the hands.
    void SetFloat(const std::string& parameter, float value) { RoleCtrl->animator->Set(parameter, value); }
    void SetInteger(const std::string& parameter, int value) {
        SetFloat(parameter, static_cast<float>(value));
    }
    void SetBool(const std::string& parameter, bool value) { SetFloat(parameter, value ? 1 : 0); }

  private:
    void InitAC(const WeaponInfo& info); // copies the authored animators
};

} // namespace game
