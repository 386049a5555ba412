// One thing that a chest, a package or a code gave.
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

// All that one opening gave, in the order in which it is shown.
struct ShowChestRewardSummary {
    std::vector<HunterChestInfo> Award;
    std::string openedBy = {}; // whither it leads back
};

} // namespace game
