// One reward from a chest, a pack or a code.
#pragma once

#include <string>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(ChestAwardType, Currency = 1, WeaponDebris, Bullet)

struct HunterChestInfo {
    ChestAwardType AwardType{};
    int WeaponDebrisID = 0, WeaponDebrisCount = 0;
    std::string CurrencyID; // "gold" or "diamond"; "pvpGold": tokens of other play modes
    int CurrencyCount = 0;
    int BulletID = 0, BulletCount = 0;
};

// All rewards of one opening, in the order in which they are shown.
struct ShowChestRewardSummary {
    std::vector<HunterChestInfo> Award;
    std::string openedBy = {}; // the window to return to
};

} // namespace game
