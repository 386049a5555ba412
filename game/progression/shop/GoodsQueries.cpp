#include "game/progression/shop/GoodsQueries.h"

#include <algorithm>

#include "engine/base/Math.h"
#include "engine/base/Random.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"

namespace game::GoodsQueries {

namespace {

// Returns the store's details of a product, or null until the store has answered.
const DetailsInfo* FindStoreDetails(const std::string& sku) {
    for (const DetailsInfo& each : PurchaseSystem::Instance().goodsList)
        if (each.productId == sku && !each.currencyPrice.empty()) return &each;
    return nullptr;
}

template <class F>
std::vector<PurchaseItem*> SortedItems(F&& isMatch) {
    std::vector<PurchaseItem*> items;
    for (const auto& item : PurchaseSystem::Instance().itemList)
        if (isMatch(*item->m_data)) items.push_back(item.get());
    std::ranges::stable_sort(items, {}, [](const PurchaseItem* item) { return item->m_data->order; });
    return items;
}

template <class F>
PurchaseItem* FindFirstItem(F&& isMatch) {
    for (const auto& item : PurchaseSystem::Instance().itemList)
        if (isMatch(*item->m_data)) return item.get();
    return nullptr;
}

std::unique_ptr<PurchaseItem> CloneItem(const PurchaseItem* item) {
    return item ? item->Clone() : nullptr;
}

bool HasType(const PurchaseItemData& row, PurchaseItemType itemType) {
    return row.type == static_cast<int>(itemType);
}

} // namespace

// ---- Prices ----

std::string GetNumberStr(const std::string& text) {
    std::string number;
    for (char c : text)
        if ((c >= '0' && c <= '9') || c == '.') number += c;
    return std::ranges::count(number, '.') > 1 ? "" : number;
}

std::string OriginalPrice(const std::string& price, float discount) {
    std::string currentPriceText = GetNumberStr(price);
    if (currentPriceText.find_first_not_of('.') == std::string::npos) return price;
    const int64_t originalPrice = RoundHalfEven(Util::ToFloat(currentPriceText) * discount);
    std::string originalPriceText = std::to_string(originalPrice);
    if (currentPriceText.find('.') == std::string::npos && Util::ToLong(currentPriceText) >= 1000) {
        currentPriceText = Grouped(Util::ToLong(currentPriceText));
        originalPriceText = Grouped(originalPrice);
    }
    const size_t priceStart = price.find(currentPriceText);
    return priceStart == std::string::npos
               ? price
               : std::string(price).replace(priceStart, currentPriceText.size(), originalPriceText);
}

std::string OriginalPrice(const PurchaseItem& item) {
    return OriginalPrice(item.IapPrice(), item.m_data->discount);
}

std::string PriceWithoutSymbol(const PurchaseItem& item) {
    if (const DetailsInfo* details = FindStoreDetails(item.sku)) return ToText(details->price);
    return item.iapData ? ToText(item.iapData->usd_price) : "";
}

std::string GetServicePriceCurrency(const PurchaseItem& item) {
    const DetailsInfo* details = FindStoreDetails(item.sku);
    return details ? details->currencyCode : "USD";
}

std::string VIPIpaPrice(const PurchaseItem& item) {
    const std::string productId = std::to_string(item.m_data->VIPIpa);
    auto product = Table<IapData>().Where([&](const IapData& row) { return row.iapID == productId; });
    if (!product) return {};
    const DetailsInfo* details = FindStoreDetails(product->googlePlay);
    return details ? details->currencyPrice : "US$" + ToText(product->usd_price);
}

// ---- Lists ----

PurchaseItem* GetPurchaseItemsByiapid(const std::string& iapID) {
    return FindFirstItem([&](const PurchaseItemData& row) { return row.iapID == iapID; });
}

std::vector<PurchaseItem*> GetPurchaseItemsWithCurrencyRecommend(PurchaseItemType itemType) {
    return SortedItems([itemType](const PurchaseItemData& row) { return row.GP && HasType(row, itemType); });
}

std::vector<PurchaseItem*> GetPurchaseItemsWithSpecialRecommond() {
    return SortedItems([](const PurchaseItemData& row) {
        return row.isOffer &&
               (HasType(row, PurchaseItemType::Diamond) || HasType(row, PurchaseItemType::Gold));
    });
}

std::unique_ptr<PurchaseItem> GetFreePurchase(PurchaseItemType itemType) {
    return CloneItem(FindFirstItem(
        [itemType](const PurchaseItemData& row) { return row.isFree == 1 && HasType(row, itemType); }));
}

std::unique_ptr<PurchaseItem> GetFreeHunterPurchase() {
    constexpr int kHunterItemId = 100003;
    return CloneItem(FindFirstItem(
        [](const PurchaseItemData& row) { return row.isFree == 1 && row.ID == kHunterItemId; }));
}

bool HaveMembership() {
    return FindFirstItem([](const PurchaseItemData& row) {
        return HasType(row, PurchaseItemType::Vip) || HasType(row, PurchaseItemType::VIPPlus) ||
               row.VIPIpa != 0;
    });
}

std::vector<std::string> GetCanRestorePurchaseItems() {
    std::vector<std::string> productNames;
    for (const auto& item : PurchaseSystem::Instance().itemList)
        if (item->IsPackage()) productNames.push_back(item->sku);
    return productNames;
}

} // namespace game::GoodsQueries

// ---- Of a single item ----

namespace game {

float PurchaseItem::Dicount() const {
    if (discount_ == 0)
        discount_ = iapData && !iapData->discount.empty()
                        ? Util::ToFloat(Random::Pick(Util::Split(iapData->discount, '_')))
                        : 1;
    return discount_;
}

int PurchaseItem::CompareTo(const PurchaseItem& other) const {
    return (m_data->order > other.m_data->order) - (m_data->order < other.m_data->order);
}

std::unique_ptr<PurchaseItem> PurchaseItem::Clone() const {
    return std::make_unique<PurchaseItem>(m_data);
}

const char* PurchaseItem::Geteas_pay_reason(int reasonNumber) {
    switch (reasonNumber) {
    case 3: return "blackcard";
    case 5: return "pass";
    case 6: return "giftpack";
    default: return "";
    }
}

} // namespace game
