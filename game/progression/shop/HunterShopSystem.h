// The rules of the shop: free offers, packs that it suggests by itself, and how it is opened.
#pragma once

#include <map>
#include <string>

#include "game/progression/shop/NewGiftType.h"
#include "game/progression/shop/PurchaseItem.h"

namespace game {

class HunterShopSystem {
  public:
    HunterShopSystem(); // restores first purchases and unlocked grounds from the player's file

    // ---- Free offers and videos: six slots for each kind of item ----
    static int64_t OfferReturnTime(PurchaseItemType itemType, int slot); // Unix seconds; 0 = available now
    // Grants the item and starts its cool-down, in one transaction, and updates the badges of the shop and
    // the main screen. Returns nothing during the cool-down, and for an item that isn't free. The caller
    // shows the rewards; for a chest by `HuntingChestSystem::ShowOpened`.
    PurchaseItem::Rewards TakeOffer(PurchaseItem& item, int slot);
    // The same for an offer that isn't an item of the shop: `grant` grants it. Returns false during the
    // cool-down.
    static bool TakeOffer(PurchaseItemType itemType, int slot, const std::string& refreshType,
                          const std::function<void()>& grant);
    // Returns how many free offers are available, under "chestRefresh", "diamondRefresh" and "goldRefresh".
    std::map<std::string, int> GetFreeGotGift() const;

    // May suggest a pack. `occasion`: 1 = start, 2 = lost hunt, 3 = no bullets, 4 = new ground.
    void PushGift(int occasion);
    static void OpenShopSupplementCurrency(NewGiftType currency, bool isNoticeShown);
    // Thanks the player for a purchase in a window. During a hunt, shows a line of text instead.
    static void ShowReceived(PurchaseItem& item, const PurchaseItem::Rewards& rewards);

    // ---- Not used by the game, because `GiftShelves` ends sales by itself ----
    static void HunterGiftUnShelf();
    static void HuntGiftGroupShelf() {}
};

} // namespace game
