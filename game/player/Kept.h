// What is remembered from one run to the next.
#pragma once

#include "game/core/Kept.h"

namespace game {

// The highest total score ever. The game only writes it.
inline const Kept<int> kBestScore{"HunterChapterScore"};

// Where the player put the hunt's controls.
inline Kept<std::string> KeptPlaces(const std::string& player, bool isPvp) {
    return Kept<std::string>((isPvp ? "CustomAllInfoPVP" : "CustomAllInfo") + player);
}
// Rifles that were looked at are no news.
inline Kept<bool> KeptSeenRifle(int rifle) {
    return Kept<bool>("HunterWeaponCellIsNew_" + std::to_string(rifle));
}

// ---- Told once ----
inline const Kept<bool> kToldAllRifles{"Unlock_weapon"};
inline Kept<bool> KeptToldRifles(int milestone) {
    return Kept<bool>("Unlock_weapon" + std::to_string(milestone));
}

} // namespace game
