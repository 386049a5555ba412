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
// The ground's index in the list, and the level that a developer chose, or null.
inline constexpr EventName<int, std::shared_ptr<const TestLevelData>> Event_HunterMainUIStartBattle{
    "Event_HunterMainUIStartBattle"};
// The fee, the ground's index, and whether the ground is locked.
inline constexpr EventName<int, int, bool> Event_HunterMainUIChangeStartBattleCost{
    "Event_HunterMainUIChangeStartBattleCost"};
inline constexpr EventName<> Event_Hunt_GuideStartBattle{"Event_Hunt_GuideStartBattle"};
inline constexpr EventName<> Event_HunterGroundUnLockEffectMask{"Event_HunterGroundUnLockEffectMask"};

// ---- Windows above the main screen ----
inline constexpr EventName<> Event_closeHunterRankSeasonEndPopup{"Event_closeHunterRankSeasonEndPopup"};
inline constexpr EventName<> Event_CloseHunterRankBattleEndPopup{"Event_CloseHunterRankBattleEndPopup"};
inline constexpr EventName<> Event_CloseHunterRankBattleEndUIShowUnLockGroundEffect{
    "Event_CloseHunterRankBattleEndUIShowUnLockGroundEffect"};
inline constexpr EventName<Ref<Transform>> Event_HunterTaskGetAward{"Event_HunterTaskGetAward"};
inline constexpr EventName<> Event_HunterBulletNotEnoughFromBulletInfoBack{
    "Event_HunterBulletNotEnoughFromBulletInfoBack"};

// ---- The list of rifles ----
inline constexpr EventName<E_WeaponSort> Event_WeaponSort{"Event_WeaponSort"};
inline constexpr EventName<E_WeaponSort> Event_WeaponSortPower{"Event_WeaponSortPower"};

} // namespace ConstKey
} // namespace game
