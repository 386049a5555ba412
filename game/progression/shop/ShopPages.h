// Arguments for opening the windows of the shop.
#pragma once

#include "game/progression/shop/PurchaseItem.h"

namespace game {

class GoodsItemBase;

// For the window that asks whether the player really wants to buy the item.
struct PurchaseQuestion {
    PurchaseItem* item = nullptr;
    Ref<GoodsItemBase> card;
};

struct PurchaseThanks {
    PurchaseItem* item = nullptr;
    PurchaseItem::Rewards rewards;
};

} // namespace game
