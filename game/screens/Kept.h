// What the screens store in the preferences.
#pragma once

#include "engine/services/Kept.h"
#include "game/core/Common.h"

namespace game {

// The player's last choice in the drop-down lists that sort rifles and bullets, and whether the window
// restores this choice when it opens next.
inline const Kept<std::string> kRifleSortOrder{"WeaponRefreshMethod", "DefaultClick"};
inline const Kept<bool> kRestoreRifleSortOrder{"FromHunterWeaponCompareBack"};
inline const Kept<std::string> kBulletSortOrder{"BulletRefreshMethod", "DefaultClick"};
inline const Kept<bool> kRestoreBulletSortOrder{"FromHunterBulletInfoViewBack"};

// Whether this player has received the reward for signing in.
inline Kept<bool> KeptSignInReward(const std::string& playerId) {
    return Kept<bool>("BindAward" + playerId);
}

// ---- Whether these events were already sent to analytics ----
inline const Kept<bool> kReportedFirstGround{"huntingground_unlock_1"};
inline const Kept<bool> kReportedGuideStart{"Tutorial_start"};

} // namespace game
