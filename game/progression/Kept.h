// What chests, purchases and seasons store in the preferences.
#pragma once

#include "engine/services/Kept.h"
#include "game/core/Common.h"

namespace game {

inline const Kept<int> kChestsOpened{"Chest_open"};
// Slot of the chest that the player won in the last hunt; -1 = none.
inline const Kept<int> kNewChestSlot{"NewChestIndex", -1};
// JSON, see `PurchaseOrderInfo` in StorePurchases.cpp.
inline const Kept<std::string> kPendingOrders{"PushGiftOrderIDsNew"};
inline const Kept<bool> kReportedFirstPurchase{"Analytics_FirstPayPurchaseItem"};

// The season that the player was in before a wrong clock put them into an earlier one. 0 = none.
inline Kept<int> KeptSeasonBeforeWrongClock(const std::string& playerId) {
    return Kept<int>("SeasonLeft" + playerId);
}

// 1 = the player has bought the item before. Only the first purchase brings the double amount.
inline Kept<int> KeptFirstPurchase(const std::string& playerId, int itemId) {
    return Kept<int>("UserSetOnceFirstRecharge" + playerId + std::to_string(itemId));
}
// How many more times the older shop sells an offer at a discount. `totalDiscounts`: how many times in
// total.
inline Kept<int> KeptDiscounts(const std::string& playerId, int offerId, int totalDiscounts) {
    return Kept<int>("HunterShop" + playerId + std::to_string(offerId) + "SaleNum", totalDiscounts);
}

} // namespace game
