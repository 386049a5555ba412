// When packages are on sale: from the day that their ground opens, or their group begins, until their time is
// over or they are sold out. The last of these goes for every good with a limit.
#pragma once

#include <memory>

#include "game/core/Singleton.h"
#include "game/data/player/ShopTables.h"
#include "game/time/Deadline.h"

namespace game {

class PurchaseItem;

class GiftShelves : public Singleton<GiftShelves> {
  public:
    void TakeUp(PurchaseItem& good); // as the player's file has it
    void Update();                   // at the start, and after a new ground
    void CountSale(PurchaseItem& good);
    static void UnshelfEnded(); // whose time is over, should nothing have told of it

  private:
    static std::shared_ptr<HunterShopGiftShelf> RowOf(const PurchaseItem& good);
    void Offer(PurchaseItem& good, int group, int64_t until);
    void Stand(PurchaseItem& good, int64_t until);
    static void UnshelfPackage(PurchaseItem& good);

    Deadline nextGroup_;
};

} // namespace game
