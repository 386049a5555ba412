// Decides when packs are on sale. A sale begins when the pack's ground opens or at the time of its
// `HuntGiftGroup`. It ends when its time is over or the pack is sold out. Other goods with a limit can be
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
    void RestoreShelf(PurchaseItem& good); // restores the good's state from the player's file
    void Update();                         // call it at the start, and when a new ground opens
    void CountSale(PurchaseItem& good);
    static void UnshelfEnded(); // ends expired packs, in case their timer didn't

  private:
    static std::shared_ptr<HunterShopGiftShelf> RowOf(const PurchaseItem& good);
    void Offer(PurchaseItem& good, int group, int64_t until);
    void PutOnShelf(PurchaseItem& good, int64_t until);
    static void UnshelfPackage(PurchaseItem& good);

    Deadline nextGroup_;
};

} // namespace game
