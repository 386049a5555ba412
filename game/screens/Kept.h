// Preferences of the screens. They survive a restart of the game.
#pragma once

#include "engine/services/Kept.h"

namespace game {

using engine::Kept;

// How each list was sorted last. `…ComeBack` is set by windows that were opened from the list: it then keeps
// this order when it opens again.
inline const Kept<std::string> kRifleOrder{"WeaponRefreshMethod", "DefaultClick"};
inline const Kept<bool> kRiflesComeBack{"FromHunterWeaponCompareBack"};
inline const Kept<std::string> kBulletOrder{"BulletRefreshMethod", "DefaultClick"};
inline const Kept<bool> kBulletsComeBack{"FromHunterBulletInfoViewBack"};

// Whether this player has had the reward for signing in.
inline Kept<bool> KeptThanks(const std::string& player) {
    return Kept<bool>("BindAward" + player);
}

// ---- Whether these events were already sent to analytics ----
inline const Kept<bool> kToldFirstGround{"huntingground_unlock_1"};
inline const Kept<bool> kToldGuideStart{"Tutorial_start"};

} // namespace game
