// Events that the screens send to each other.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/Component.h"
#include "game/core/GameEvent.h"

namespace game {

struct TestLevelData;
enum class E_WeaponSort : int32_t;

namespace ConstKey {

// ---- The main screen ----
// The player has pressed the start button. The arguments are the ground's index in the list, and the level
// that a developer chose, or null.
inline constexpr EventName<int, std::shared_ptr<const TestLevelData>> Event_HunterMainUIStartBattle{
    "Event_HunterMainUIStartBattle"};
// Another ground is in the middle of the list. The arguments are its fee, its index, and whether it is
// locked.
inline constexpr EventName<int, int, bool> Event_HunterMainUIChangeStartBattleCost{
    "Event_HunterMainUIChangeStartBattleCost"};
// A new player has pressed the start button that the guide points to. No listeners.
inline constexpr EventName<> Event_Hunt_GuideStartBattle{"Event_Hunt_GuideStartBattle"};
// The animation that unlocks a ground begins.
inline constexpr EventName<> Event_HunterGroundUnLockEffectMask{"Event_HunterGroundUnLockEffectMask"};

// ---- Windows above the main screen ----
// The player has seen the result of a season and opened its chest, if there was one.
inline constexpr EventName<> Event_closeHunterRankSeasonEndPopup{"Event_closeHunterRankSeasonEndPopup"};
// Unused.
inline constexpr EventName<> Event_CloseHunterRankBattleEndPopup{"Event_CloseHunterRankBattleEndPopup"};
// The player has closed the window with their better place. No listeners.
inline constexpr EventName<> Event_CloseHunterRankBattleEndUIShowUnLockGroundEffect{
    "Event_CloseHunterRankBattleEndUIShowUnLockGroundEffect"};
// The player has collected a task's reward. The argument is the reward's icon.
inline constexpr EventName<Ref<Transform>> Event_HunterTaskGetAward{"Event_HunterTaskGetAward"};
// The player has left the window that opens when their bullets are used up.
inline constexpr EventName<> Event_HunterBulletNotEnoughFromBulletInfoBack{
    "Event_HunterBulletNotEnoughFromBulletInfoBack"};

// ---- The list of rifles ----
// The list was sorted. The first event has the key of "Then by", the second of "Sort by"; `None` = no key.
inline constexpr EventName<E_WeaponSort> Event_WeaponSort{"Event_WeaponSort"};
inline constexpr EventName<E_WeaponSort> Event_WeaponSortPower{"Event_WeaponSortPower"};

} // namespace ConstKey
} // namespace game
