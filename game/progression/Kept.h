// What is remembered from one run to the next.
#pragma once

#include "engine/services/Kept.h"

namespace game {

using engine::Kept;

inline const Kept<int> kChestsOpened{"Chest_open"};
inline const Kept<int> kNewChest{"NewChestIndex", -1}; // the slot of a chest from the last hunt; -1: none
inline const Kept<std::string> kPendingOrders{"PushGiftOrderIDsNew"};
inline const Kept<bool> kToldFirstPurchase{"Analytics_FirstPayPurchaseItem"};

// The season from which a wrong clock took him to an earlier one.
inline Kept<int> KeptSeasonLeft(const std::string& player) {
    return Kept<int>("SeasonLeft" + player);
}

// A good's first purchase was made: it brings no double any more.
inline Kept<int> KeptFirstPurchase(const std::string& player, int good) {
    return Kept<int>("UserSetOnceFirstRecharge" + player + std::to_string(good));
}
inline Kept<int> KeptDiscounts(const std::string& player, int offer, int all) {
    return Kept<int>("HunterShop" + player + std::to_string(offer) + "SaleNum", all);
}

} // namespace game
