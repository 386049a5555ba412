// Questions about goods that no shelf asks.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/progression/shop/PurchaseSystem.h"

namespace game::GoodsQueries {

// ---- Prices in words ----
std::string GetNumberStr(const std::string& text); // its digits and points; empty when they are no number
// What it would cost without its discount, in the words of the price. A price without a number stays as it
// is.
std::string OriginalPrice(const std::string& price, float discount);
std::string OriginalPrice(const PurchaseItem& good);
std::string PriceWithoutSymbol(const PurchaseItem& good);
std::string GetServicePriceCurrency(const PurchaseItem& good);
// Of the membership that is sold with it; empty without one.
std::string VIPIpaPrice(const PurchaseItem& good);

// ---- Lists, in the order of their cards ----
PurchaseItem* GetPurchaseItemsByiapid(const std::string& iapID);
std::vector<PurchaseItem*> GetPurchaseItemsWithCurrencyRecommend(PurchaseItemType kind);
std::vector<PurchaseItem*> GetPurchaseItemsWithSpecialRecommond(); // diamonds and gold
// A copy that is the caller's; none when the table has none.
std::unique_ptr<PurchaseItem> GetFreePurchase(PurchaseItemType kind);
std::unique_ptr<PurchaseItem> GetFreeHunterPurchase();
inline bool HaveFreePurchase(PurchaseItemType = {}) { // whatever the table has
    return true;
}
bool HaveMembership();
std::vector<std::string> GetCanRestorePurchaseItems(); // the store's names of all packages

} // namespace game::GoodsQueries
