// Decides when packs are on sale. A sale begins when the pack's ground opens or at the time of its
// `HuntGiftGroup`. It ends when its time is over or the pack is sold out. Other items with a limit can be
// sold out, too.
#pragma once

#include <memory>

#include "game/core/Singleton.h"
#include "game/data/player/ShopTables.h"
#include "game/time/Deadline.h"

namespace game {

class PurchaseItem;

class GiftShelves : public Singleton<GiftShelves> {
  public:
    void RestoreShelf(PurchaseItem& item); // restores the item's state from the player's file
    void Update();                         // call it at the start, and when a new ground opens
    void CountSale(PurchaseItem& item);
    static void UnshelfEnded(); // ends expired packs, in case their timer didn't

  private:
    static std::shared_ptr<HunterShopGiftShelf> FindShelfRow(const PurchaseItem& item);
    // Begins a sale of the pack. `groupId` 0: the sale belongs to no `HuntGiftGroup`; `endTime` 0: it has no
    // end.
    void OfferPackage(PurchaseItem& item, int groupId, int64_t endTime);
    void PutOnShelf(PurchaseItem& item, int64_t endTime); // only updates `item`, not the player's file
    static void UnshelfPackage(PurchaseItem& item);       // ends the sale

    Deadline nextGroupStart_;
};

} // namespace game
