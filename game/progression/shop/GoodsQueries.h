// Queries about items. The game only uses `GetPurchaseItemsWithCurrencyRecommend` and `HaveMembership`.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/progression/shop/PurchaseSystem.h"

namespace game::GoodsQueries {

// ---- Prices in words ----
// Returns only the digits and the decimal point, "4.99" for "$4.99". Empty if there are several points.
std::string GetNumberStr(const std::string& text);
// Returns the price without its discount, with the same currency sign. Texts without a number don't change.
std::string OriginalPrice(const std::string& price, float discount);
std::string OriginalPrice(const PurchaseItem& item);
std::string PriceWithoutSymbol(const PurchaseItem& item);
std::string GetServicePriceCurrency(const PurchaseItem& item);
// Returns the price of the membership that is sold with the item; empty if there is none.
std::string VIPIpaPrice(const PurchaseItem& item);

// ---- Lists, in the order of their cards ----
PurchaseItem* GetPurchaseItemsByiapid(const std::string& iapID);
std::vector<PurchaseItem*> GetPurchaseItemsWithCurrencyRecommend(PurchaseItemType itemType);
std::vector<PurchaseItem*> GetPurchaseItemsWithSpecialRecommond(); // diamonds and gold
// Return a new copy, or null if the table has no such item.
std::unique_ptr<PurchaseItem> GetFreePurchase(PurchaseItemType itemType);
std::unique_ptr<PurchaseItem> GetFreeHunterPurchase();
inline bool HaveFreePurchase(PurchaseItemType = {}) {
    return true; // also if the table has no such item
}
bool HaveMembership();
std::vector<std::string> GetCanRestorePurchaseItems(); // product names of all packs

} // namespace game::GoodsQueries
