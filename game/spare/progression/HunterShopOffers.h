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
    int cooldownIndex = 0;                            // index among the free offers of its tab
    std::shared_ptr<game::HuntingChest> huntingChest; // null unless the offer is a chest

    HunterShopGetWayType PaymentType() const { return HunterShop->hunterShopGetWayType; }

    // Price and amount, with the current discount. For offers that cost money, the store sets the price.
    struct Terms {
        float cost = 0, fullCost = 0; // `fullCost` is the price without the discount
        float amount = 0, bonus = 0;  // `amount` includes `bonus`
        bool isDouble = false;        // the first purchase for money gives twice as much
    };
    Terms CurrentTerms() const;
    int64_t AvailableAt() const; // when it is available again, in Unix seconds; 0 = now

    // ---- Each is a single transaction; an empty result means that nothing has changed ----
    PurchaseItem::Rewards Take();           // for free offers; for video offers, after the video
    PurchaseItem::Rewards BuyForDiamonds(); // tells the player if they have too few
    // Calls `onBought` with the rewards once the store has answered.
    void BuyForMoney(const std::string& sourceWindow, PurchaseItem::Done onBought);

  private:
    int DiscountsLeft() const;
    Kept<int> StoredDiscountsLeft() const;
    void UseDiscount() const;
    PurchaseItem::Rewards GrantContents(float amount) const;
};

// Returns the offers in the table's order. Leaves out chests without `isShow`, and those of later grounds.
std::vector<HunterShopOffer> OffersOf(HunterShopType type);

} // namespace game
