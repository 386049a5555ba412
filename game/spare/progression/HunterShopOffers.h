// Offers of the older shop (screens/HunterShopView.cpp), which `GiftBagUI` has replaced: chests, gold and
// diamonds from the table `HunterShop`. An offer is free, or costs a video, diamonds or money. Free offers
// and those for a video share their cooldowns with `GiftBagUI`, so the player can't take one in each shop.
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
    int Index = 0;                                    // index in its tab
    int slot = 0;                                     // index of its cooldown
    std::shared_ptr<game::HuntingChest> huntingChest; // null unless the offer is a chest

    HunterShopGetWayType Way() const { return HunterShop->hunterShopGetWayType; }

    // Price and amount, with the current discount. For offers that cost money, the store sets the price.
    struct Terms {
        float cost = 0, before = 0; // `before` is the price without the discount
        float get = 0, extra = 0;   // `get` includes `extra`
        bool isDouble = false;      // the first purchase for money gives twice as much
    };
    Terms Now() const;
    int64_t AvailableAt() const; // when it is available again, in Unix seconds; 0 = now

    // ---- Each is a single transaction; an empty result means that nothing has changed ----
    PurchaseItem::Rewards Take();           // for free offers; for video offers, after the video
    PurchaseItem::Rewards BuyForDiamonds(); // tells the player if they have too few
    // Calls `done` with the rewards once the store has answered.
    void BuyForMoney(const std::string& place, PurchaseItem::Done done);

  private:
    int DiscountsLeft() const;
    Kept<int> Discounts() const;
    void CountDiscount() const;
    PurchaseItem::Rewards Grant(float amount) const;
};

// Returns the offers in the table's order. Leaves out chests without `isShow`, and those of later grounds.
std::vector<HunterShopOffer> OffersOf(HunterShopType type);

} // namespace game
