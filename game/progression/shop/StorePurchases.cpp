#include "game/progression/shop/StorePurchases.h"

#include <cmath>
#include <map>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/EventCenter.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/DataMgr.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/data/player/HuntingTables.h"
#include "game/data/player/ShopTables.h"
#include "game/online/phone/SDKManager.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/Player.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/Kept.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/time/TimeUtil.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/notices/GeneralTipWindowUI.h"
#include "game/ui/windows/UIController.h"

namespace game {

// The factor on gold and diamonds at which a product was last bought. Don't rename the fields: players'
// phones store them as JSON.
struct PurchaseOrderInfo {
    std::string orderid, specialDis; // the product; the factor
    bool isSpecialBag = false;
    REFLECT(PurchaseOrderInfo, void, orderid, specialDis, isSpecialBag)
};
struct ConsumeOrderInfo {
    std::vector<PurchaseOrderInfo> info;
    REFLECT(ConsumeOrderInfo, void, info)
};

namespace {

using Rewards = PurchaseItem::Rewards;
using Reports = AnalyticsSDKManager;

// ---- Factors of pending orders ----

ConsumeOrderInfo ReadPendingOrders() {
    ConsumeOrderInfo pendingOrders;
    const std::string json = kPendingOrders;
    if (json.empty()) return pendingOrders;
    try {
        FromJson(json, pendingOrders, false);
    } catch (const std::exception&) {
        pendingOrders = {}; // invalid JSON counts as no pending orders
    }
    return pendingOrders;
}

void SaveRewardFactor(const PurchaseItem& item) {
    ConsumeOrderInfo pendingOrders = ReadPendingOrders();
    auto pendingOrder = std::ranges::find(pendingOrders.info, item.sku, &PurchaseOrderInfo::orderid);
    if (pendingOrder == pendingOrders.info.end())
        pendingOrder = pendingOrders.info.insert(pendingOrder, {.orderid = item.sku});
    pendingOrder->specialDis = ToText(item.SpecialDisCount);
    pendingOrder->isSpecialBag = item.SpecialType == SpecialType::Gift;
    kPendingOrders = ToJsonText(pendingOrders);
}

float ReadRewardFactor(const PurchaseItem& item) {
    float rewardFactor = item.SpecialDisCount;
    for (const PurchaseOrderInfo& order : ReadPendingOrders().info)
        if (order.orderid == item.sku) rewardFactor = Util::ToFloat(order.specialDis);
    return rewardFactor;
}

// ---- Delivery ----

// Deletes the note in the preferences that the item was bought before, unless it was bought in this profile.
// The next order can then bring the double amount again, like a first purchase. Call it before granting an
// order that the player paid for in an earlier profile, which this one has replaced.
void ForgetFirstPurchase(const PurchaseItem& item) {
    const std::string& playerUid = Player::player->UID;
    auto isPurchaseOfItem = [&](const FirstPurchaseStatus& row) {
        return row.goodsID == item.m_data->ID && row.playerUid == playerUid;
    };
    if (!Table<FirstPurchaseStatus>().Where(isPurchaseOfItem))
        KeptFirstPurchase(playerUid, item.m_data->ID).Forget();
}

// Grants the item of an order and records the order, in one transaction. Returns false if the player already
// has the item, or if the profile that will replace this one gets it. An order without an ID is always
// granted.
bool DeliverOrder(PurchaseItem& item, const std::string& product, const std::string& orderId,
                  float multiplier, Rewards& rewards) {
    auto& deliveredOrders = Table<DeliveredOrder>();
    const auto recordedOrder =
        deliveredOrders.Where([&](const DeliveredOrder& row) { return row.OrderID == orderId; });
    if (recordedOrder && !recordedOrder->isDue) return false;
    DeliveredOrder newOrder;
    newOrder.OrderID = orderId;
    newOrder.Product = product;
    if (GoogleCloudSave::AddPurchaseToRestored(newOrder)) return false;
    if (recordedOrder) ForgetFirstPurchase(item);
    InTransaction([&] {
        rewards = item.Grant(multiplier);
        if (recordedOrder) {
            recordedOrder->isDue = false;
            deliveredOrders.Update(recordedOrder);
        } else if (!orderId.empty()) {
            deliveredOrders.Insert(newOrder);
        }
    });
    return true;
}

// Returns false if not everything could be saved, for example on a full disk.
bool SaveProfile() {
    return Guarded("saving what was paid for", nullptr, [] { DataMgr::Instance().FlushToDisk(); });
}

// A pack can be tied to a membership (`VIPIpa`). A player who buys the pack and then the membership
// gets the pack's contents a second time. Returns the pack that the player bought last if `product` is
// its membership, otherwise null. Always null so far, because no membership is for sale.
PurchaseItem* LastPackOfMembership(const std::string& product) {
    PurchaseItem* lastPack = PurchaseSystem::Instance().GetPurchaseItems(Player::player->lastBuyGiftID);
    if (!lastPack) return nullptr;
    auto membershipProduct = Table<IapData>().Where(
        [id = std::to_string(lastPack->m_data->VIPIpa)](const IapData& each) { return each.iapID == id; });
    return membershipProduct && membershipProduct->googlePlay == product ? lastPack : nullptr;
}

float MembershipMultiplier() {
    auto constants = Row<Constant>(11);
    return constants ? Util::ToFloat(constants->value5) : 1;
}

void ShowPackage(PurchaseItem& item, const Rewards& rewards, const std::string& openedBy) {
    constexpr int kPlainChest = 120101;
    if (!item.IsPackage()) return;
    EventCenter::Dispatch(ConstKey::Event_BuyGiftSuccess); // updates an open shop
    if (UIController::Instance().IsHunting())              // no window opens there
        return HunterShopSystem::ShowReceived(item, rewards);
    const auto chestIdsAndCounts = HuntingChestSystem::SplitPurchaseItemDataChest(item.m_data->chest);
    HuntingChestSystem::ShowOpened(chestIdsAndCounts.empty() ? kPlainChest : chestIdsAndCounts.back().first,
                                   rewards, openedBy);
}

// Waits for the main screen to be in front. The main screen may open other windows first, and they would hide
// this one.
Routine ShowPackageOnMainScreen(PurchaseItem& item, Rewards rewards) {
    co_await Until([] { return UIController::Instance().IsInFront(WinName::HunterMainUI); });
    ShowPackage(item, rewards, "");
}

// ---- Reports ----

std::string ServerTimeText() {
    return TimeUtil::GetServerTimeNow().ToString();
}

Reports::Pairs ProductProperties(const PurchaseItem& item) {
    return {{"prod_id", item.sku}, {"prod_name", item.iapData->prodName}};
}

void ReportPayment(const PurchaseItem& item) {
    const double price = std::round(item.iapData->usd_price * 100.0) / 100; // to the cent
    PayStatistics::UpdateBuyPrice(static_cast<int>(std::ceil(price)));
    Reports::Analyticss(Settings::Text("attribution.purchase"), E_AnalyticsType::Adjust);
    Reports::UserSet("pay_done_time", ServerTimeText());
    Reports::UserAddSet("cum_pay_times", 1);
    Reports::UserSet("cum_pay_revenue", price);
}

// Reports to analytics that the store has verified the payment. The item is granted without waiting for this.
void ReportVerifiedPayment(const PurchaseItem& item, const VerifyPurchaseInfo& answer) {
    const bool isFirstPurchase = !kReportedFirstPurchase;
    kReportedFirstPurchase = true;
    const std::string priceInDollars = ToText(item.iapData->usd_price);
    std::string price = priceInDollars, currency = "USD";
    for (const DetailsInfo& details : PurchaseSystem::Instance().goodsList)
        if (details.productId == item.sku) {
            price = ToText(details.price);
            currency = details.currencyCode;
            break;
        }
    Reports::Pairs properties = ProductProperties(item);
    properties.insert(properties.end(), {{"price_default", priceInDollars},
                                         {"order_id", answer.orderId},
                                         {"order_type", std::to_string(answer.purchaseType)},
                                         {"price", price},
                                         {"currency", currency},
                                         {"pay_status", std::to_string(answer.purchaseState)},
                                         {"is_first_time", isFirstPurchase ? "true" : "false"}});
    Reports::AnalyticsEvent("pay_result", E_AnalyticsType::QarnData, properties);
}

} // namespace

void StorePurchases::PlaySound() {
    PlayUISound("Successful_Purchase");
}

void StorePurchases::Restore() {
    UIController::Instance().PopupWin(WinName::GeneralTipWindowUI, OpenFlag::Popup, Notice{Words("New020")});
}

// ---- Buying ----

void StorePurchases::Buy(PurchaseItem& item, const std::string& openedBy, PurchaseItem::Done onBought,
                         Failed onFailed) {
    using enum E_PurchaseItemState;
    const bool isOffered = item.ShelfState != Lock && item.ShelfState != UnSheif;
    // If nothing can be saved, the player would lose the purchase when the game ends.
    if (item.sku.empty() || !isOffered || !item.CanBeSold() || !DataMgr::Instance().CanSave()) {
        Log::Error(item.Label() + " isn't for sale");
        BlackFlyTipSpawner::Show(Words("hunt_235"));
        if (onFailed) onFailed();
        return;
    }
    if (openStoreRoutine_ && lastRequestedProduct_ == item.sku) return; // tapped twice
    Reports::UserSet("last_pay_time", ServerTimeText());
    Reports::UserSetOnce("first_pay_time", ServerTimeText());
    Reports::AnalyticsEvent("pay_click", E_AnalyticsType::QarnData, ProductProperties(item));
    SaveRewardFactor(item);
    lastRequestedProduct_ = item.sku;
    purchaseRequests_[item.sku] = {&item, openedBy, std::move(onBought), std::move(onFailed)};
    openStoreRoutine_ = Routines::Current().StartFree(OpenStore(item));
}

// Saves the pending order before it opens the store, because the phone may end the game meanwhile, or the
// power may fail after the player has paid.
Routine StorePurchases::OpenStore(PurchaseItem& item) {
    co_await Preferences().FlushInBackground();
    SDKManager::Instance().MyIAPSDK.Purchase(
        item.sku, [this](const PurchaseInfo& answer) { OnPurchaseAnswer(answer); },
        [&item](const VerifyPurchaseInfo& answer) { ReportVerifiedPayment(item, answer); });
}

void StorePurchases::OnPurchaseAnswer(const PurchaseInfo& answer) {
    if (answer.productId.empty()) return OnPurchaseFailed(answer);
    auto requestNode = purchaseRequests_.extract(answer.productId);
    const Request request = requestNode ? std::move(requestNode.mapped()) : Request();
    PurchaseItem* item =
        request.item ? request.item : PurchaseSystem::Instance().GetPurchaseItems(answer.productId);
    const std::string& orderId =
        answer.purchaseOrderId.empty() ? answer.purchaseToken : answer.purchaseOrderId;
    if (!item) return Log::Error("paid for " + answer.productId + ", which names no item");
    if (!request.item && orderId.empty()) return; // a repeated answer
    Rewards rewards;
    if (!DeliverOrder(*item, answer.productId, orderId, ReadRewardFactor(*item), rewards)) return;
    PlaySound();
    if (request.onBought)
        request.onBought(rewards);
    else if (!item->IsPackage()) // `ShowPackage` shows packs
        HunterShopSystem::ShowReceived(*item, rewards);
    item->RaiseSold();
    ShowPackage(*item, rewards, request.openedBy);
    GoogleCloudSave::UploadData2Cloud(true);
    ReportPayment(*item);
}

void StorePurchases::OnPurchaseFailed(const PurchaseInfo& answer) {
    constexpr int kCancelledCode = 1;
    auto requestNode = purchaseRequests_.extract(lastRequestedProduct_);
    if (!requestNode) return;
    const Request request = std::move(requestNode.mapped());
    if (answer.responseCode == kCancelledCode)
        Reports::AnalyticsEvent("pay_cancel", E_AnalyticsType::QarnData, ProductProperties(*request.item));
    BlackFlyTipSpawner::Show(Words("hunt_235"));
    if (request.onFailed) request.onFailed();
}

// ---- Lost orders ----

void StorePurchases::Recover() {
    Routines::Current().StartFree(DeliverLostOrders());
}

// Waits until the player has chosen between this profile and that of another device, because the chosen one
// has to receive the items.
Routine StorePurchases::DeliverLostOrders() {
    co_await Until([] { return !GoogleCloudSave::IsChoiceDue(); });
    SDKManager::Instance().MyIAPSDK.QueryInappPurchasesAsync([this](std::vector<InAppInfo> lostOrders) {
        // The account was deleted meanwhile. The next start delivers the orders to the new profile.
        if (!Table<HunterPlayerData>().Where()) return;
        for (const auto& row : Table<DeliveredOrder>().tableList())
            if (row->isDue) lostOrders.push_back({.productId = row->Product, .orderId = row->OrderID});
        unconsumedOrders_.clear();
        PurchaseItem* lastPackage = nullptr;
        Rewards packageRewards;
        std::map<int, Rewards> itemRewards; // by item, summed over several orders
        for (const InAppInfo& lostOrder : lostOrders) {
            PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(lostOrder.productId);
            PurchaseItem* membershipPack = item ? nullptr : LastPackOfMembership(lostOrder.productId);
            if (membershipPack) item = membershipPack;
            const std::string& orderId =
                lostOrder.orderId.empty() ? lostOrder.purchaseToken : lostOrder.orderId;
            if (!item || orderId.empty()) { // a later version of the game may know the product
                Log::Error("the store keeps a payment for " + lostOrder.productId + ", which names no item");
                continue;
            }
            // Orders without a token don't come from the store.
            if (!lostOrder.purchaseToken.empty()) unconsumedOrders_.push_back(lostOrder);
            Rewards rewards;
            if (!DeliverOrder(*item, lostOrder.productId, orderId,
                              membershipPack ? MembershipMultiplier() : ReadRewardFactor(*item), rewards))
                continue;
            if (membershipPack) {
                Player::player->VIPChange(true);
                Player::player->AddEnergyToMax();
            }
            PlaySound();
            if (item->IsPackage()) lastPackage = item;
            Rewards& summedRewards = item->IsPackage() ? packageRewards : itemRewards[item->m_data->ID];
            summedRewards = HuntingChestSystem::MergeChestData(std::move(summedRewards), rewards);
        }
        for (const auto& [id, rewards] : itemRewards)
            HunterShopSystem::ShowReceived(*PurchaseSystem::Instance().GetPurchaseItems(id), rewards);
        if (lastPackage) Routines::Current().StartFree(ShowPackageOnMainScreen(*lastPackage, packageRewards));
        if (lastPackage || !itemRewards.empty()) GoogleCloudSave::UploadData2Cloud(true);
        // If not everything is saved, the orders stay in the store, which lists them again at the next start.
        if (!unconsumedOrders_.empty() && SaveProfile()) ConsumeNextOrder();
    });
}

// If the game ends before all orders are consumed, the store lists the rest again at the next start. These
// orders are already recorded, so they are consumed without granting anything.
void StorePurchases::ConsumeNextOrder() {
    if (unconsumedOrders_.empty()) return;
    const InAppInfo order = unconsumedOrders_.front();
    unconsumedOrders_.pop_front();
    SDKManager::Instance().MyIAPSDK.ConsumeProductAsync(order.productId, order.purchaseToken,
                                                        [this](const std::string&) { ConsumeNextOrder(); });
}

} // namespace game
