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

ConsumeOrderInfo Pending() {
    ConsumeOrderInfo pending;
    const std::string text = kPendingOrders;
    if (text.empty()) return pending;
    try {
        FromJson(text, pending, false);
    } catch (const std::exception&) {
        pending = {}; // invalid JSON counts as no pending orders
    }
    return pending;
}

void StoreFactor(const PurchaseItem& item) {
    ConsumeOrderInfo pending = Pending();
    auto known = std::ranges::find(pending.info, item.sku, &PurchaseOrderInfo::orderid);
    if (known == pending.info.end()) known = pending.info.insert(known, {.orderid = item.sku});
    known->specialDis = ToText(item.SpecialDisCount);
    known->isSpecialBag = item.SpecialType == SpecialType::Gift;
    kPendingOrders = ToJsonText(pending);
}

float StoredFactor(const PurchaseItem& item) {
    float times = item.SpecialDisCount;
    for (const PurchaseOrderInfo& order : Pending().info)
        if (order.orderid == item.sku) times = Util::ToFloat(order.specialDis);
    return times;
}

// ---- Delivery ----

// Deletes the note in the preferences that the item was bought before, unless it was bought in this profile.
// The next order can then bring the double amount again, like a first purchase. Call it before granting an
// order that the player paid for in an earlier profile, which this one has replaced.
void AllowDoubleAgain(const PurchaseItem& item) {
    const std::string& uid = Player::player->UID;
    auto isNoted = [&](const FirstPurchaseStatus& row) {
        return row.goodsID == item.m_data->ID && row.playerUid == uid;
    };
    if (!Table<FirstPurchaseStatus>().Where(isNoted)) KeptFirstPurchase(uid, item.m_data->ID).Forget();
}

// Grants the item of an order and records the order, in one transaction. Returns false if the player already
// has the item, or if the profile that will replace this one gets it. An order without an ID is always
// granted.
bool Deliver(PurchaseItem& item, const std::string& product, const std::string& order, float times,
             Rewards& rewards) {
    auto& orders = Table<DeliveredOrder>();
    const auto known = orders.Where([&](const DeliveredOrder& row) { return row.OrderID == order; });
    if (known && !known->isDue) return false;
    DeliveredOrder row;
    row.OrderID = order;
    row.Product = product;
    if (GoogleCloudSave::AddPurchaseToRestored(row)) return false;
    if (known) AllowDoubleAgain(item);
    InTransaction([&] {
        rewards = item.Grant(times);
        if (known) {
            known->isDue = false;
            orders.Update(known);
        } else if (!order.empty()) {
            orders.Insert(row);
        }
    });
    return true;
}

// Returns false if not everything could be saved, for example on a full disk.
bool SaveAll() {
    return Guarded("saving what was paid for", nullptr, [] { DataMgr::Instance().FlushToDisk(); });
}

// A pack can be tied to a membership (`VIPIpa`). A player who buys the pack and then the membership
// gets the pack's contents a second time. Returns the pack that the player bought last if `product` is
// its membership, otherwise null. Always null so far, because no membership is for sale.
PurchaseItem* GiftOfMembership(const std::string& product) {
    PurchaseItem* gift = PurchaseSystem::Instance().GetPurchaseItems(Player::player->lastBuyGiftID);
    if (!gift) return nullptr;
    auto row = Table<IapData>().Where(
        [id = std::to_string(gift->m_data->VIPIpa)](const IapData& each) { return each.iapID == id; });
    return row && row->googlePlay == product ? gift : nullptr;
}

float TimesWithMembership() {
    auto constants = Row<Constant>(11);
    return constants ? Util::ToFloat(constants->value5) : 1;
}

void ShowPackage(PurchaseItem& item, const Rewards& rewards, const std::string& place) {
    constexpr int kPlainChest = 120101;
    if (!item.IsPackage()) return;
    EventCenter::Dispatch(ConstKey::Event_BuyGiftSuccess); // updates an open shop
    if (UIController::Instance().IsHunting())              // no window opens there
        return HunterShopSystem::ShowReceived(item, rewards);
    const auto chests = HuntingChestSystem::SplitPurchaseItemDataChest(item.m_data->chest);
    HuntingChestSystem::ShowOpened(chests.empty() ? kPlainChest : chests.back().first, rewards, place);
}

// Waits for the main screen to be in front. The main screen may open other windows first, and they would hide
// this one.
Routine ShowOnMainScreen(PurchaseItem& item, Rewards rewards) {
    co_await Until([] { return UIController::Instance().IsInFront(WinName::HunterMainUI); });
    ShowPackage(item, rewards, "");
}

// ---- Reports ----

std::string Now() {
    return TimeUtil::GetServerTimeNow().ToString();
}

Reports::Pairs Product(const PurchaseItem& item) {
    return {{"prod_id", item.sku}, {"prod_name", item.iapData->prodName}};
}

void ReportPaid(const PurchaseItem& item) {
    const double price = std::round(item.iapData->usd_price * 100.0) / 100; // to the cent
    PayStatistics::UpdateBuyPrice(static_cast<int>(std::ceil(price)));
    Reports::Analyticss(Settings::Text("attribution.purchase"), E_AnalyticsType::Adjust);
    Reports::UserSet("pay_done_time", Now());
    Reports::UserAddSet("cum_pay_times", 1);
    Reports::UserSet("cum_pay_revenue", price);
}

// Reports to analytics that the store has verified the payment. The item is granted without waiting for this.
void ReportVerified(const PurchaseItem& item, const VerifyPurchaseInfo& answer) {
    const bool isFirst = !kReportedFirstPurchase;
    kReportedFirstPurchase = true;
    const std::string dollars = ToText(item.iapData->usd_price);
    std::string price = dollars, currency = "USD";
    for (const DetailsInfo& details : PurchaseSystem::Instance().goodsList)
        if (details.productId == item.sku) {
            price = ToText(details.price);
            currency = details.currencyCode;
            break;
        }
    Reports::Pairs pairs = Product(item);
    pairs.insert(pairs.end(), {{"price_default", dollars},
                               {"order_id", answer.orderId},
                               {"order_type", std::to_string(answer.purchaseType)},
                               {"price", price},
                               {"currency", currency},
                               {"pay_status", std::to_string(answer.purchaseState)},
                               {"is_first_time", isFirst ? "true" : "false"}});
    Reports::AnalyticsEvent("pay_result", E_AnalyticsType::QarnData, pairs);
}

} // namespace

void StorePurchases::PlaySound() {
    PlayUISound("Successful_Purchase");
}

void StorePurchases::Restore() {
    UIController::Instance().PopupWin(WinName::GeneralTipWindowUI, OpenFlag::Popup, Notice{Words("New020")});
}

// ---- Buying ----

void StorePurchases::Buy(PurchaseItem& item, const std::string& place, PurchaseItem::Done done,
                         Failed failed) {
    using enum E_PurchaseItemState;
    const bool isOffered = item.ShelfState != Lock && item.ShelfState != UnSheif;
    // If nothing can be saved, the player would lose the purchase when the game ends.
    if (item.sku.empty() || !isOffered || !item.CanBeSold() || !DataMgr::Instance().CanSave()) {
        Log::Error(item.Label() + " isn't for sale");
        BlackFlyTipSpawner::Show(Words("hunt_235"));
        if (failed) failed();
        return;
    }
    if (asking_ && last_ == item.sku) return; // tapped twice
    Reports::UserSet("last_pay_time", Now());
    Reports::UserSetOnce("first_pay_time", Now());
    Reports::AnalyticsEvent("pay_click", E_AnalyticsType::QarnData, Product(item));
    StoreFactor(item);
    last_ = item.sku;
    requests_[item.sku] = {&item, place, std::move(done), std::move(failed)};
    asking_ = Routines::Current().StartFree(Ask(item));
}

// Saves the pending order before it opens the store, because the phone may end the game meanwhile, or the
// power may fail after the player has paid.
Routine StorePurchases::Ask(PurchaseItem& item) {
    co_await Preferences().FlushInBackground();
    SDKManager::Instance().MyIAPSDK.Purchase(
        item.sku, [this](const PurchaseInfo& answer) { OnAnswer(answer); },
        [&item](const VerifyPurchaseInfo& answer) { ReportVerified(item, answer); });
}

void StorePurchases::OnAnswer(const PurchaseInfo& answer) {
    if (answer.productId.empty()) return OnFailed(answer);
    auto found = requests_.extract(answer.productId);
    const Request request = found ? std::move(found.mapped()) : Request();
    PurchaseItem* item =
        request.item ? request.item : PurchaseSystem::Instance().GetPurchaseItems(answer.productId);
    const std::string& order = answer.purchaseOrderId.empty() ? answer.purchaseToken : answer.purchaseOrderId;
    if (!item) return Log::Error("paid for " + answer.productId + ", which names no item");
    if (!request.item && order.empty()) return; // a repeated answer
    Rewards rewards;
    if (!Deliver(*item, answer.productId, order, StoredFactor(*item), rewards)) return;
    PlaySound();
    if (request.done)
        request.done(rewards);
    else if (!item->IsPackage()) // `ShowPackage` shows packs
        HunterShopSystem::ShowReceived(*item, rewards);
    item->RaiseSold();
    ShowPackage(*item, rewards, request.place);
    GoogleCloudSave::UploadData2Cloud(true);
    ReportPaid(*item);
}

void StorePurchases::OnFailed(const PurchaseInfo& answer) {
    constexpr int kCancelled = 1;
    auto found = requests_.extract(last_);
    if (!found) return;
    const Request request = std::move(found.mapped());
    if (answer.responseCode == kCancelled)
        Reports::AnalyticsEvent("pay_cancel", E_AnalyticsType::QarnData, Product(*request.item));
    BlackFlyTipSpawner::Show(Words("hunt_235"));
    if (request.failed) request.failed();
}

// ---- Lost orders ----

void StorePurchases::Recover() {
    Routines::Current().StartFree(DeliverLostOrders());
}

// Waits until the player has chosen between this profile and that of another device, because the chosen one
// has to receive the items.
Routine StorePurchases::DeliverLostOrders() {
    co_await Until([] { return !GoogleCloudSave::IsChoiceDue(); });
    SDKManager::Instance().MyIAPSDK.QueryInappPurchasesAsync([this](std::vector<InAppInfo> orders) {
        // The account was deleted meanwhile. The next start delivers the orders to the new profile.
        if (!Table<HunterPlayerData>().Where()) return;
        for (const auto& row : Table<DeliveredOrder>().tableList())
            if (row->isDue) orders.push_back({.productId = row->Product, .orderId = row->OrderID});
        delivered_.clear();
        PurchaseItem* package = nullptr;
        Rewards inPackages;
        std::map<int, Rewards> arrived; // by item, summed over several orders
        for (const InAppInfo& each : orders) {
            PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(each.productId);
            PurchaseItem* gift = item ? nullptr : GiftOfMembership(each.productId);
            if (gift) item = gift;
            const std::string& order = each.orderId.empty() ? each.purchaseToken : each.orderId;
            if (!item || order.empty()) { // a later version of the game may know the product
                Log::Error("the store keeps a payment for " + each.productId + ", which names no item");
                continue;
            }
            // Orders without a token don't come from the store.
            if (!each.purchaseToken.empty()) delivered_.push_back(each);
            Rewards rewards;
            if (!Deliver(*item, each.productId, order, gift ? TimesWithMembership() : StoredFactor(*item),
                         rewards))
                continue;
            if (gift) {
                Player::player->VIPChange(true);
                Player::player->AddEnergyToMax();
            }
            PlaySound();
            if (item->IsPackage()) package = item;
            Rewards& all = item->IsPackage() ? inPackages : arrived[item->m_data->ID];
            all = HuntingChestSystem::MergeChestData(std::move(all), rewards);
        }
        for (const auto& [id, rewards] : arrived)
            HunterShopSystem::ShowReceived(*PurchaseSystem::Instance().GetPurchaseItems(id), rewards);
        if (package) Routines::Current().StartFree(ShowOnMainScreen(*package, inPackages));
        if (package || !arrived.empty()) GoogleCloudSave::UploadData2Cloud(true);
        // If not everything is saved, the orders stay in the store, which lists them again at the next start.
        if (!delivered_.empty() && SaveAll()) ConsumeNext();
    });
}

// If the game ends before all orders are consumed, the store lists the rest again at the next start. These
// orders are already recorded, so they are consumed without granting anything.
void StorePurchases::ConsumeNext() {
    if (delivered_.empty()) return;
    const InAppInfo order = delivered_.front();
    delivered_.pop_front();
    SDKManager::Instance().MyIAPSDK.ConsumeProductAsync(order.productId, order.purchaseToken,
                                                        [this](const std::string&) { ConsumeNext(); });
}

} // namespace game
