// Preferences of the player that outlive a run.
#pragma once

#include "game/core/Kept.h"

namespace game {

// The player's highest total score. Stored, but not shown anywhere.
inline const Kept<int> kBestScore{"HunterChapterScore"};

// The positions of the hunt's controls, if the player has moved them. As JSON.
inline Kept<std::string> KeptControlLayout(const std::string& playerId, bool isPvp) {
    return Kept<std::string>((isPvp ? "CustomAllInfoPVP" : "CustomAllInfo") + playerId);
}
// Whether the player has already looked at the rifle. If not, it is marked as new.
inline Kept<bool> KeptSeenRifle(int rifleId) {
    return Kept<bool>("HunterWeaponCellIsNew_" + std::to_string(rifleId));
}

// ---- Already reported to the attribution service ----
inline const Kept<bool> kReportedAllRifles{"Unlock_weapon"};
inline Kept<bool> KeptReportedRifles(int milestoneNumber) {
    return Kept<bool>("Unlock_weapon" + std::to_string(milestoneNumber));
}

} // namespace game
