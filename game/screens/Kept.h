// What is remembered from one run to the next.
#pragma once

#include "engine/services/Kept.h"

namespace game {

using engine::Kept;

// How lists are sorted, and whether that is to hold when they are shown again.
inline const Kept<std::string> kRifleOrder{"WeaponRefreshMethod", "DefaultClick"};
inline const Kept<bool> kRiflesComeBack{"FromHunterWeaponCompareBack"};
inline const Kept<std::string> kBulletOrder{"BulletRefreshMethod", "DefaultClick"};
inline const Kept<bool> kBulletsComeBack{"FromHunterBulletInfoViewBack"};

// Diamonds for the account were given.
inline Kept<bool> KeptThanks(const std::string& player) {
    return Kept<bool>("BindAward" + player);
}

// ---- Told once ----
inline const Kept<bool> kToldFirstGround{"huntingground_unlock_1"};
inline const Kept<bool> kToldGuideStart{"Tutorial_start"};

} // namespace game
