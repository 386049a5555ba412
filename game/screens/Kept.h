// Preferences of the screens that outlive a run.
#pragma once

#include "engine/services/Kept.h"
#include "game/core/Common.h"

namespace game {

// The last order of each list, and whether the list restores it when it opens next.
inline const Kept<std::string> kRifleOrder{"WeaponRefreshMethod", "DefaultClick"};
inline const Kept<bool> kRestoreRifleOrder{"FromHunterWeaponCompareBack"};
inline const Kept<std::string> kBulletOrder{"BulletRefreshMethod", "DefaultClick"};
inline const Kept<bool> kRestoreBulletOrder{"FromHunterBulletInfoViewBack"};

// Whether this player has received the reward for signing in.
inline Kept<bool> KeptSignInReward(const std::string& player) {
    return Kept<bool>("BindAward" + player);
}

// ---- Whether these events were already sent to analytics ----
inline const Kept<bool> kReportedFirstGround{"huntingground_unlock_1"};
inline const Kept<bool> kReportedGuideStart{"Tutorial_start"};

} // namespace game
