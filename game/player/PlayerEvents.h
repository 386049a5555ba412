// Events of the player: changes of the profile, of money and goods, and of rifles and bullets.
// "No listeners" means that nothing in the game listens to an event.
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
// The player has a new name. Not raised for the one that the game chooses at the first start.
inline constexpr EventName<> Event_ChangeName{"Event_ChangeName"};
// The player has a new portrait.
inline constexpr EventName<> Event_ChangeHead{"Event_ChangeHead"};
// The total score was set, possibly to the same value. No listeners.
inline constexpr EventName<> Event_Hunt_Score{"Event_Hunt_Score"};
// The first ground has opened. Raised once for each player. No listeners.
inline constexpr EventName<> Event_HuntGiftGroupShelf{"Event_HuntGiftGroupShelf"};
// The player gets this number of event points, or spends them if it is negative. No listeners.
inline constexpr EventName<int> Event_RefThanksIntegral{"Event_RefThanksIntegral"};
// The player has received three free days of membership. No listeners.
inline constexpr EventName<> Newbie_FreeVIP{"Newbie_FreeVIP"};

// ---- Currencies and goods ----
// The player has spent this number of diamonds. No listeners.
inline constexpr EventName<int64_t> Event_SpendDiamond{"Event_SpendDiamond"};
// The player couldn't pay for something and has bought more gold or diamonds. The payment is now tried again.
inline constexpr EventName<> Event_PopRewardEnd{"Event_PopRewardEnd"};
// Both are raised when any kind of stamina changes, with its new value. The second also has the difference
// and the kind. No listeners.
inline constexpr EventName<int> Event_OnEnergyChanged{"Event_OnEnergyChanged"};
inline constexpr EventName<int, int, energyType> Event_OnEnergyChangedWithOffset{
    "Event_OnEnergyChangedWithOffset"};
// The player now has this number of talent points. No listeners.
inline constexpr EventName<int64_t> Event_SkillPointChange{"Event_SkillPointChange"};

// ---- Rifles and bullets ----
// The rifle with this ID has reached the next level.
inline constexpr EventName<int> Event_HunterWeaponLevelUp{"Event_HunterWeaponLevelUp"};
// The player has tried to unlock this rifle with pieces, with or without success. Null for an unknown ID.
inline constexpr EventName<Ref<HunterWeaponInfo>> Event_HunterWeaponUnlockRefreshUI{
    "Event_HunterWeaponUnlockRefreshUI"};
// The player now carries this rifle.
inline constexpr EventName<Ref<HunterWeaponInfo>> Event_HunterWeaponEquip{"Event_HunterWeaponEquip"};
// The player now uses this kind of bullet.
inline constexpr EventName<Ref<HunterBulletInfo>> Event_HunterBulletEquip{"Event_HunterBulletEquip"};
// The player has used up the last bullet of a kind. No listeners.
inline constexpr EventName<> Event_HunterBulletNotEnough{"Event_HunterBulletNotEnough"};

// ---- General weapons (`WeaponInfo`) ----
// The player now carries this weapon, or has tried to upgrade a part of any weapon. Null if they carry none.
// No listeners.
inline constexpr EventName<Ref<WeaponInfo>> Event_OnEquipWeapon{"Event_OnEquipWeapon"};
// The player has tried to upgrade a part: the weapon; the part; its level now, which only changes once the
// upgrade is finished. No listeners.
inline constexpr EventName<Ref<WeaponInfo>, WeaponPartName, int> Event_OnUpdateWeaponPart{
    "Event_OnUpdateWeaponPart"};
// Both are raised when the player gets a weapon, also a hunting rifle that they buy. No listeners.
inline constexpr EventName<> Newbie_OwnWeapon{"Newbie_OwnWeapon"};
inline constexpr EventName<> Newbie_OwnTypeWeapon{"Newbie_OwnTypeWeapon"};
// The membership has started or ended. Weapons listen, to update the time that their upgrades take. Nothing
// in the game raises it.
inline constexpr EventName<> Event_VIPChange{"Event_VIPChange"};

} // namespace ConstKey
} // namespace game
