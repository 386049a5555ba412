// Goods with their amounts, as older awards list them.
#pragma once

#include <memory>
#include <vector>

#include "game/player/goods/Goods.h"

namespace game {

struct PurchaseItemInfo {
    std::shared_ptr<IGoodObject> item; // kept by whoever owns it, where that is the player
    int64_t count = 0;
};

struct GoldPurchaseItemInfo : PurchaseItemInfo { // gold and diamonds out of a chest
    static constexpr int increase = 2;
};

// What is 0 or unknown is left out. The diamonds go to the hunter; gold of either kind is that of the older
// play modes, not his.
std::vector<PurchaseItemInfo> GetPurchaseItemInfoList(int diamonds, int gold, int PVPgold,
                                                      const std::vector<int>& rifles,
                                                      const std::vector<int>& headFrames);

} // namespace game
