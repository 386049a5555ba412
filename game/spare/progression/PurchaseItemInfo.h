// Goods with their amounts: the older format of rewards, which `HunterChestInfo` has replaced.
#pragma once

#include <memory>
#include <vector>

#include "game/player/goods/Goods.h"

namespace game {

struct PurchaseItemInfo {
    // Currencies and rifles belong to the player's systems, so this pointer doesn't keep them alive.
    std::shared_ptr<IGoodObject> item;
    int64_t count = 0;
};

struct GoldPurchaseItemInfo : PurchaseItemInfo { // gold and diamonds from a chest
    static constexpr int increase = 2;
};

// Leaves out amounts of 0 and unknown IDs. Both kinds of gold are those of the older play modes, not the
// hunter's.
std::vector<PurchaseItemInfo> GetPurchaseItemInfoList(int diamonds, int gold, int PVPgold,
                                                      const std::vector<int>& rifleIDs,
                                                      const std::vector<int>& headFrameIDs);

} // namespace game
