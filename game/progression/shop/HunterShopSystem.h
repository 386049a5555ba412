// The shop's own rules: offers that cost nothing, packages that it puts in front of the player, and the way
// there.
#pragma once

#include <map>
#include <string>

#include "game/progression/shop/NewGiftType.h"
#include "game/progression/shop/PurchaseItem.h"

namespace game {

class HunterShopSystem {
  public:
    HunterShopSystem(); // takes up what the player's file remembers of first purchases and opened grounds

    // ---- Free offers and videos: six slots for each kind of good ----
    static int64_t OfferBackAt(PurchaseItemType kind, int slot); // Unix seconds; 0: to be had now
    // Grants the good and starts its cool-down, as one deal, and tells the shop's and the main screen's
    // numbers. Nothing while it cools down, or for a good that has its price. The card shows what came, a
    // chest by `HuntingChestSystem::ShowOpened`.
    PurchaseItem::Rewards TakeOffer(PurchaseItem& good, int slot);
    // The same for what isn't one of the shop's goods. False while it cools down.
    static bool TakeOffer(PurchaseItemType kind, int slot, const std::string& refreshType,
                          const std::function<void()>& grant);
    std::map<std::string, int> GetFreeGotGift() const; // how many wait, by "chestRefresh" and the like

    // On an occasion: 1 start, 2 a lost hunt, 3 no bullets, 4 a new ground. Often it offers nothing.
    void PushGift(int occasion);
    static void OpenShopSupplementCurrency(NewGiftType currency, bool tell);
    // Thanks for gold, diamonds or bullets. A hunt is only told in a line.
    static void TellReceived(PurchaseItem& good, const PurchaseItem::Rewards& rewards);

    // ---- The shelves keep themselves ----
    static void HunterGiftUnShelf();
    static void HuntGiftGroupShelf() {}
};

} // namespace game
