// Events of the player: changes of the profile, of money and goods, and of rifles and bullets.
#pragma once

#include <cstdint>

#include "engine/base/Ref.h"
#include "game/core/GameEvent.h"

namespace game {

class HunterBulletInfo;
class HunterWeaponInfo;
class WeaponInfo;
enum class WeaponPartName : int32_t;
enum class energyType : int32_t;

namespace ConstKey {

// ---- The profile ----
inline constexpr EventName<> Event_ChangeName{"Event_ChangeName"};
inline constexpr EventName<> Event_ChangeHead{"Event_ChangeHead"};
// The total score has changed.
inline constexpr EventName<> Event_Hunt_Score{"Event_Hunt_Score"};
// Sent once for each player, when the first ground opens.
inline constexpr EventName<> Event_HuntGiftGroupShelf{"Event_HuntGiftGroupShelf"};
inline constexpr EventName<int> Event_RefThanksIntegral{"Event_RefThanksIntegral"};
inline constexpr EventName<> Newbie_FreeVIP{"Newbie_FreeVIP"};

// ---- Currencies and goods ----
inline constexpr EventName<int64_t> Event_SpendDiamond{"Event_SpendDiamond"};
inline constexpr EventName<> Event_PopRewardEnd{"Event_PopRewardEnd"};
inline constexpr EventName<int> Event_OnEnergyChanged{"Event_OnEnergyChanged"};
inline constexpr EventName<int, int, energyType> Event_OnEnergyChangedWithOffset{
    "Event_OnEnergyChangedWithOffset"};
inline constexpr EventName<int64_t> Event_SkillPointChange{"Event_SkillPointChange"};

// ---- Rifles and bullets ----
inline constexpr EventName<int> Event_HunterWeaponLevelUp{"Event_HunterWeaponLevelUp"};
inline constexpr EventName<Ref<HunterWeaponInfo>> Event_HunterWeaponUnlockRefreshUI{
    "Event_HunterWeaponUnlockRefreshUI"};
inline constexpr EventName<Ref<HunterWeaponInfo>> Event_HunterWeaponEquip{"Event_HunterWeaponEquip"};
inline constexpr EventName<Ref<HunterBulletInfo>> Event_HunterBulletEquip{"Event_HunterBulletEquip"};
inline constexpr EventName<> Event_HunterBulletNotEnough{"Event_HunterBulletNotEnough"};

// ---- Weapons of every kind ----
inline constexpr EventName<Ref<WeaponInfo>> Event_OnEquipWeapon{"Event_OnEquipWeapon"};
inline constexpr EventName<Ref<WeaponInfo>, WeaponPartName, int> Event_OnUpdateWeaponPart{
    "Event_OnUpdateWeaponPart"};
inline constexpr EventName<> Newbie_OwnWeapon{"Newbie_OwnWeapon"};
inline constexpr EventName<> Newbie_OwnTypeWeapon{"Newbie_OwnTypeWeapon"};
inline constexpr EventName<> Event_VIPChange{"Event_VIPChange"};

} // namespace ConstKey
} // namespace game
