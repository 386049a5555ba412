// What the windows of the shop are opened with.
#pragma once

#include "game/progression/shop/PurchaseItem.h"

namespace game {

class GoodsItemBase;

// Whether he means it.
struct PurchaseQuestion {
    PurchaseItem* good = nullptr;
    Ref<GoodsItemBase> card;
};

struct PurchaseThanks {
    PurchaseItem* good = nullptr;
    PurchaseItem::Rewards rewards;
};

} // namespace game
