// Arguments for opening the windows of chests.
#pragma once

#include <string>

#include "engine/base/Ref.h"
#include "game/core/Common.h"
#include "game/progression/chests/HuntingChestSystem.h"

namespace game {

class GoodsItemBase;
class PurchaseItem;

// For the window that shows a chest's contents, opening time and price.
struct ChestPage {
    int chest = 0;
    bool isOpening = false; // the chest is being opened, which takes time
    int slot = 0;
    bool isAnotherOpening = false;
    bool isOnlyLookedAt = false;
    PurchaseItem* item = nullptr; // the item, if the chest is for sale
    Ref<GoodsItemBase> seller;    // the item's card in the shop
};

// For the window that opens a chest and shows the rewards one by one.
struct ChestOpening {
    int slot = -1; // -1 = not in a slot
    int chest = 0;
    HuntingChestSystem::Rewards rewards = {};
    std::string openedBy = {};
};

} // namespace game
