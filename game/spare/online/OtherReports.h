// Reports of levels, missions and grounds that the hunt doesn't have, and totals that nobody asks for.
#pragma once

#include <map>

#include "engine/base/Ref.h"
#include "game/core/Common.h"
#include "game/online/reports/AnalyticsSDKManager.h"

namespace game {

class WeaponInfo;

namespace OtherReports {

// As `AnalyticsEvent`, and never again with the pairs that it was told with last. One without pairs
// is held back after another.
void AnalyticsEvent1(const std::string& id, E_AnalyticsType channel,
                     const AnalyticsSDKManager::Pairs& pairs = {});
void UserSetOnceHunterGround(const std::string& id,
                             const std::map<std::string, AnalyticsSDKManager::Value>& values);
void AnalyticsLevelUp(int level);
void AnalyticsMissionStartOrOut(int mode, int mission);

int ADSCount();                                            // videos and adverts that the player has seen
void UpdateMaxDamageWeapon(const Ref<WeaponInfo>& weapon); // only an error without one
inline void UpdateCDKCount() {}
inline std::string LastWinStage = "0", LastLoseStage = "0"; // nobody writes or reads them

} // namespace OtherReports

} // namespace game
