// Analytics reports that the hunt doesn't send, about levels, missions and grounds. Also totals that nothing
// uses.
#pragma once

#include <map>

#include "engine/base/Ref.h"
#include "game/core/Common.h"
#include "game/online/reports/AnalyticsSDKManager.h"

namespace game {

class WeaponInfo;

namespace OtherReports {

// Calls `AnalyticsEvent`, unless the last event with this ID had the same pairs.
void AnalyticsEvent1(const std::string& id, E_AnalyticsType channel,
                     const AnalyticsSDKManager::Pairs& pairs = {});
void UserSetOnceHunterGround(const std::string& id,
                             const std::map<std::string, AnalyticsSDKManager::Value>& values);
void AnalyticsLevelUp(int level);
void AnalyticsMissionStartOrOut(int mode, int mission);

int ADSCount(); // number of videos and ads that the player has seen
void UpdateMaxDamageWeapon(const Ref<WeaponInfo>& weapon); // only logs an error if `weapon` is null
inline void UpdateCDKCount() {}
inline std::string LastWinStage = "0", LastLoseStage = "0"; // unused

} // namespace OtherReports

} // namespace game
