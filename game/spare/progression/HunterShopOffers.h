// What the older shop offers: chests, gold and diamonds by the table `HunterShop`, for nothing, for a video,
// for diamonds or for money. What costs nothing shares its cool-downs with the newer shop, so each is had
// once, wherever it is taken.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/data/config/ShopTables.h"
#include "game/progression/Kept.h"
#include "game/progression/shop/PurchaseItem.h"

namespace game {

struct HunterShopOffer {
    std::shared_ptr<game::HunterShop> HunterShop;
    int Index = 0;                                    // in its tab
    int slot = 0;                                     // of its cool-down
    std::shared_ptr<game::HuntingChest> huntingChest; // none but for a chest

    HunterShopGetWayType Way() const { return HunterShop->hunterShopGetWayType; }

    // With the discount that may still run. What money buys costs what the store says.
    struct Terms {
        float cost = 0, before = 0; // they differ where the price is lower
        float get = 0, extra = 0;   // `extra` is a part of it
        bool isDouble = false;      // the first one for money brings twice as much
    };
    Terms Now() const;
    int64_t BackAt() const; // Unix seconds; 0: to be had now

    // ---- Each as one deal; empty: nothing has changed ----
    PurchaseItem::Rewards Take();           // what costs nothing, or a video that was watched
    PurchaseItem::Rewards BuyForDiamonds(); // out of the older purse, which says when it lacks some
    // `done` hears what came, as soon as the store has answered.
    void BuyForMoney(const std::string& place, PurchaseItem::Done done);

  private:
    int DiscountsLeft() const;
    Kept<int> Discounts() const;
    void CountDiscount() const;
    PurchaseItem::Rewards Grant(float amount) const;
};

// In the order of the table. Of chests only those of the first ground that are to be shown.
std::vector<HunterShopOffer> OffersOf(HunterShopType type);

} // namespace game
