// A good that is had for watching a video, whatever else its row asks. An experiment with ads may make it
// bring more; the first purchase's double isn't for it.
#pragma once

#include "game/progression/shop/PurchaseItem.h"

namespace game {

class FreeTimerPurchaseItem : public PurchaseItem {
  public:
    using PurchaseItem::PurchaseItem;
    void BuyFree(Done done);
    Rewards GetObjDirect(float times = 1) override;
};

} // namespace game
