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
const DetailsInfo* DetailsOf(const std::string& sku) {
    for (const DetailsInfo& each : PurchaseSystem::Instance().goodsList)
        if (each.productId == sku && !each.currencyPrice.empty()) return &each;
    return nullptr;
}

template <class F>
std::vector<PurchaseItem*> Sorted(F&& fits) {
    std::vector<PurchaseItem*> items;
    for (const auto& item : PurchaseSystem::Instance().itemList)
        if (fits(*item->m_data)) items.push_back(item.get());
    std::ranges::stable_sort(items, {}, [](const PurchaseItem* item) { return item->m_data->order; });
    return items;
}

template <class F>
PurchaseItem* First(F&& fits) {
    for (const auto& item : PurchaseSystem::Instance().itemList)
        if (fits(*item->m_data)) return item.get();
    return nullptr;
}

std::unique_ptr<PurchaseItem> CopyOf(const PurchaseItem* item) {
    return item ? item->Clone() : nullptr;
}

bool Is(const PurchaseItemData& row, PurchaseItemType kind) {
    return row.type == static_cast<int>(kind);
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
    std::string before = GetNumberStr(price);
    if (before.find_first_not_of('.') == std::string::npos) return price;
    const int64_t now = RoundHalfEven(Util::ToFloat(before) * discount);
    std::string after = std::to_string(now);
    if (before.find('.') == std::string::npos && Util::ToLong(before) >= 1000) {
        before = Grouped(Util::ToLong(before));
        after = Grouped(now);
    }
    const size_t at = price.find(before);
    return at == std::string::npos ? price : std::string(price).replace(at, before.size(), after);
}

std::string OriginalPrice(const PurchaseItem& item) {
    return OriginalPrice(item.IapPrice(), item.m_data->discount);
}

std::string PriceWithoutSymbol(const PurchaseItem& item) {
    if (const DetailsInfo* details = DetailsOf(item.sku)) return ToText(details->price);
    return item.iapData ? ToText(item.iapData->usd_price) : "";
}

std::string GetServicePriceCurrency(const PurchaseItem& item) {
    const DetailsInfo* details = DetailsOf(item.sku);
    return details ? details->currencyCode : "USD";
}

std::string VIPIpaPrice(const PurchaseItem& item) {
    const std::string id = std::to_string(item.m_data->VIPIpa);
    auto product = Table<IapData>().Where([&](const IapData& row) { return row.iapID == id; });
    if (!product) return {};
    const DetailsInfo* details = DetailsOf(product->googlePlay);
    return details ? details->currencyPrice : "US$" + ToText(product->usd_price);
}

// ---- Lists ----

PurchaseItem* GetPurchaseItemsByiapid(const std::string& iapID) {
    return First([&](const PurchaseItemData& row) { return row.iapID == iapID; });
}

std::vector<PurchaseItem*> GetPurchaseItemsWithCurrencyRecommend(PurchaseItemType kind) {
    return Sorted([kind](const PurchaseItemData& row) { return row.GP && Is(row, kind); });
}

std::vector<PurchaseItem*> GetPurchaseItemsWithSpecialRecommond() {
    return Sorted([](const PurchaseItemData& row) {
        return row.isOffer && (Is(row, PurchaseItemType::Diamond) || Is(row, PurchaseItemType::Gold));
    });
}

std::unique_ptr<PurchaseItem> GetFreePurchase(PurchaseItemType kind) {
    return CopyOf(First([kind](const PurchaseItemData& row) { return row.isFree == 1 && Is(row, kind); }));
}

std::unique_ptr<PurchaseItem> GetFreeHunterPurchase() {
    constexpr int kHunters = 100003;
    return CopyOf(First([](const PurchaseItemData& row) { return row.isFree == 1 && row.ID == kHunters; }));
}

bool HaveMembership() {
    return First([](const PurchaseItemData& row) {
        return Is(row, PurchaseItemType::Vip) || Is(row, PurchaseItemType::VIPPlus) || row.VIPIpa != 0;
    });
}

std::vector<std::string> GetCanRestorePurchaseItems() {
    std::vector<std::string> names;
    for (const auto& item : PurchaseSystem::Instance().itemList)
        if (item->IsPackage()) names.push_back(item->sku);
    return names;
}

} // namespace game::GoodsQueries

// ---- Of a single item ----

namespace game {

float PurchaseItem::Dicount() const {
    if (dicount_ == 0)
        dicount_ = iapData && !iapData->discount.empty()
                       ? Util::ToFloat(Random::Pick(Util::Split(iapData->discount, '_')))
                       : 1;
    return dicount_;
}

int PurchaseItem::CompareTo(const PurchaseItem& other) const {
    return (m_data->order > other.m_data->order) - (m_data->order < other.m_data->order);
}

std::unique_ptr<PurchaseItem> PurchaseItem::Clone() const {
    return std::make_unique<PurchaseItem>(m_data);
}

const char* PurchaseItem::Geteas_pay_reason(int i) {
    switch (i) {
    case 3: return "blackcard";
    case 5: return "pass";
    case 6: return "giftpack";
    default: return "";
    }
}

} // namespace game
