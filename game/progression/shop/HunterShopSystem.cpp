#include "game/progression/shop/HunterShopSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/player/ShopTables.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Kept.h"
#include "game/player/Player.h"
#include "game/progression/Kept.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/GiftShelves.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/progression/shop/ShopPages.h"
#include "game/progression/shop/StorePurchases.h"
#include "game/time/TimeUtil.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {

using ShelfRow = std::shared_ptr<HunterShopGiftShelf>;

// ---- Free offers ----

struct OfferKind { // the free offers of one kind of item
    PurchaseItemType itemType;
    const char* name;
    int64_t HunterShopRefresh::* nextOfferTimeColumn;
};
constexpr OfferKind kOfferKinds[] = {
    {PurchaseItemType::Chest, "chestRefresh", &HunterShopRefresh::chestRefresh},
    {PurchaseItemType::Diamond, "diamondRefresh", &HunterShopRefresh::diamondRefresh},
    {PurchaseItemType::Gold, "goldRefresh", &HunterShopRefresh::goldRefresh}};

const OfferKind* FindOfferKind(PurchaseItemType itemType) {
    auto found = std::ranges::find(kOfferKinds, itemType, &OfferKind::itemType);
    return found == std::end(kOfferKinds) ? nullptr : found;
}

std::shared_ptr<HunterShopRefresh> FindSlotRow(int slot) {
    return Table<HunterShopRefresh>().Where([=](const HunterShopRefresh& row) { return row.Index == slot; });
}

bool CostsNothing(const PurchaseItemData& item) {
    return item.Stype == static_cast<int>(HunterShopGetWayType::free) ||
           item.Stype == static_cast<int>(HunterShopGetWayType::video);
}

// Returns when an offer comes back, in Unix seconds. "1_4": in four hours; "2_5": at five o'clock; otherwise
// 0, which means at once.
int64_t NextOfferTime(const std::string& refreshType) {
    const std::vector<std::string_view> ruleAndHours = Util::Split(refreshType, '_');
    if (ruleAndHours.size() < 2) return 0;
    const int rule = Util::ToInt(ruleAndHours[0]);
    const float hours = Util::ToFloat(ruleAndHours[1]);
    if (rule == 1) return Deadline::Now() + static_cast<int64_t>(hours * 3600);
    if (rule == 2)
        return static_cast<int64_t>(TimeUtil::GetTodayNoon(static_cast<int>(hours)).LocalToUtc().ToUnix());
    return 0;
}

// Returns the latest time at which an offer can come back if the player takes it now.
int64_t MaxNextOfferTime(PurchaseItemType itemType) {
    int64_t latestTime = 0;
    for (const PurchaseItem* item : PurchaseSystem::Instance().GetPurchaseItems(itemType))
        if (CostsNothing(*item->m_data))
            latestTime = std::max(latestTime, NextOfferTime(item->m_data->RefreshType));
    return latestTime;
}

// ---- Pushed packs ----

// Returns a pack's weight on this occasion. `weights` lists all occasions in order: "1_0.3|2_0.5" means 0.3
// on occasion 1 and 0.5 on occasion 2. `PushGift` chooses one of the packs by weight. The weight is also the
// probability that it then suggests this pack.
float WeightForOccasion(int occasion, const std::string& weights) {
    const std::vector<std::string_view> entries = Util::Split(weights, '|');
    if (occasion < 1 || occasion > static_cast<int>(entries.size())) return 0;
    const std::vector<std::string_view> occasionAndWeight = Util::Split(entries[occasion - 1], '_');
    return occasionAndWeight.size() == 2 && Util::ToInt(occasionAndWeight[0]) == occasion
               ? Util::ToFloat(occasionAndWeight[1])
               : 0;
}

// Chooses a pack at random, by weight. Returns null if there is none.
ShelfRow SelectGiftPackage(const std::vector<ShelfRow>& packages) {
    float totalWeight = 0, weightSoFar = 0;
    for (const ShelfRow& each : packages) totalWeight += each->PushWeight;
    const float roll = Random::Float() * totalWeight;
    for (const ShelfRow& each : packages)
        if (roll < (weightSoFar += each->PushWeight)) return each;
    return packages.empty() ? nullptr : packages.back();
}

} // namespace

// Copies the records of first purchases and unlocked grounds from the player's file to the preferences, where
// the game looks them up. The file may come from another device, and this one lacks its preferences.
HunterShopSystem::HunterShopSystem() {
    const std::string& playerUid = Player::player->UID;
    for (const auto& row : Table<FirstPurchaseStatus>().tableList())
        if (row->playerUid == playerUid) KeptFirstPurchase(playerUid, row->goodsID) = row->PurchaseStatus;
    for (const auto& row : Table<UnLockHunterGroundRecord>().tableList())
        if (row->playerUid == playerUid)
            KeptOpenGround(playerUid, row->hunterGroundID) = row->hunterGroundStatus == 1;
}

// ---- Free offers ----

int64_t HunterShopSystem::OfferReturnTime(PurchaseItemType itemType, int slot) {
    const OfferKind* offerKind = FindOfferKind(itemType);
    const auto slotRow = FindSlotRow(slot);
    if (!offerKind || !slotRow) return 0;
    const int64_t nextOfferTime = (*slotRow).*offerKind->nextOfferTimeColumn;
    if (nextOfferTime <= Deadline::Now()) return 0;
    // An offer that is taken now comes back at `MaxNextOfferTime` at the latest. If the stored time is later,
    // the device's clock was ahead when the offer was taken, and the offer is available now. An hour is
    // tolerated, because most clocks are a few minutes wrong.
    constexpr int64_t kSecondsPerHour = 3600;
    return nextOfferTime > MaxNextOfferTime(itemType) + kSecondsPerHour ? 0 : nextOfferTime;
}

PurchaseItem::Rewards HunterShopSystem::TakeOffer(PurchaseItem& item, int slot) {
    PurchaseItem::Rewards rewards;
    if (CostsNothing(*item.m_data))
        TakeOffer(static_cast<PurchaseItemType>(item.m_data->type), slot, item.m_data->RefreshType,
                  [&] { rewards = item.Unpack(); });
    else
        Log::Error(item.Label() + " isn't a free offer");
    if (!rewards.empty() && !item.IsChest()) StorePurchases::PlaySound(); // chests have their own sound
    return rewards;
}

bool HunterShopSystem::TakeOffer(PurchaseItemType itemType, int slot, const std::string& refreshType,
                                 const std::function<void()>& grant) {
    const OfferKind* offerKind = FindOfferKind(itemType);
    const auto slotRow = FindSlotRow(slot);
    if (!offerKind || !slotRow) {
        Log::Error(ToText(itemType) + " has no free offer in slot " + std::to_string(slot));
        return false;
    }
    if (OfferReturnTime(itemType, slot) != 0) return false;
    InTransaction([&] {
        grant();
        (*slotRow).*offerKind->nextOfferTimeColumn = NextOfferTime(refreshType);
        Table<HunterShopRefresh>().Update(slotRow);
    });
    EventCenter::Dispatch(ConstKey::Event_RefreshGiftBagUIRedDot);
    EventCenter::Dispatch(ConstKey::Event_RefreshGiftBagUI);
    return true;
}

std::map<std::string, int> HunterShopSystem::GetFreeGotGift() const {
    std::map<std::string, int> offerCounts;
    for (const OfferKind& offerKind : kOfferKinds) {
        int& count = offerCounts[offerKind.name];
        int slot = 0; // in the order in which the shop lists them
        for (const PurchaseItem* item : PurchaseSystem::Instance().GetPurchaseItems(offerKind.itemType))
            if (CostsNothing(*item->m_data) && FindSlotRow(slot))
                count += OfferReturnTime(offerKind.itemType, slot++) == 0 && item->CanBeSold();
    }
    return offerCounts;
}

// ---- Pushed packs ----

void HunterShopSystem::PushGift(int occasion) {
    std::vector<ShelfRow> packages;
    ShelfRow pushedPackage; // the pack of the newest ground has priority
    for (const ShelfRow& row : Table<HunterShopGiftShelf>().tableList()) {
        if (row->isShelf != HunterShopGiftShelf::KEY_Shelf) continue;
        const PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(row->giftID);
        const float weight =
            item && item->CanBeSold() ? WeightForOccasion(occasion, item->m_data->PushWeight) : 0;
        if (weight == 0) continue;
        if (row->PushWeight != weight) {
            row->PushWeight = weight;
            Table<HunterShopGiftShelf>().Update(row);
        }
        packages.push_back(row);
        if (item->m_data->GoodsTour == HunterPlayer::hunterPlayer->CurLockChapter) pushedPackage = row;
    }
    if (packages.empty()) return;
    if (!pushedPackage) pushedPackage = SelectGiftPackage(packages);
    if (Random::IntInclusive(1, 100) > std::nearbyint(pushedPackage->PushWeight * 100)) return;
    UIController::Instance().PopupWin(WinName::HunterShopGiftPush, OpenFlag::Popup, {pushedPackage->giftID});
}

// ---- Delivered items ----

// Several purchases may arrive at once: shows the thanks one after another.
static Routine WaitAndShowThanks(PurchaseThanks thanks) {
    auto isThanksWindowFree = [] {
        const UIModel* window = UIController::Instance().Get(WinName::HunterShopGetGiftPOP);
        return !window || (!window->isVisiable() && window->closeAnimationCount == 0);
    };
    if (!isThanksWindowFree()) co_await Until(isThanksWindowFree);
    UIController::Instance().PopupWin(WinName::HunterShopGetGiftPOP, OpenFlag::Ignore, thanks);
}

void HunterShopSystem::ShowReceived(PurchaseItem& item, const PurchaseItem::Rewards& rewards) {
    if (UIController::Instance().IsHunting())
        BlackFlyTipSpawner::Show(FormatText(Words("shop_yours_now"), Words(item.m_data->nameIndex)));
    else
        Routines::Current().StartFree(WaitAndShowThanks({.item = &item, .rewards = rewards}));
}

void HunterShopSystem::HunterGiftUnShelf() {
    GiftShelves::UnshelfEnded();
}

// ---- Opening the shop ----

void HunterShopSystem::OpenShopSupplementCurrency(NewGiftType currency, bool isNoticeShown) {
    if (currency != NewGiftType::Diamonds && currency != NewGiftType::Coins) return;
    UIController::Instance().OpenWin(WinName::GiftBagUI, OpenFlag::Ignore, {currency});
    if (isNoticeShown)
        BlackFlyTipSpawner::Show(Words(currency == NewGiftType::Diamonds ? "hunt_210" : "hunt_209"));
}

} // namespace game
