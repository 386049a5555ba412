#include "game/progression/shop/PurchaseSystem.h"

#include <algorithm>

#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/data/Rows.h"
#include "game/online/phone/SDKManager.h"
#include "game/player/Player.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/FreeTimerPurchaseItem.h"
#include "game/progression/shop/GiftShelves.h"
#include "game/progression/shop/StorePurchases.h"

namespace game {

namespace {

PurchaseItem* FindItem(const std::vector<std::unique_ptr<PurchaseItem>>& items, auto&& isMatch) {
    auto found = std::ranges::find_if(items, [&](const auto& item) { return isMatch(*item); });
    return found == items.end() ? nullptr : found->get();
}

} // namespace

AsyncLoadProcess PurchaseSystem::Init(AsyncLoadProcess process) {
    process.Reset();
    for (const auto& row : Table<PurchaseItemData>().tableList()) {
        if (row->isFree == 1) {
            itemList.push_back(std::make_unique<FreeTimerPurchaseItem>(row));
            continue;
        }
        GiftShelves::Instance().RestoreShelf(*itemList.emplace_back(std::make_unique<PurchaseItem>(row)));
    }
    GiftShelves::Instance().Update();
    EventCenter::GetEvent(ConstKey::Event_HunterUnLockChapterUpdate)->Register([] {
        GiftShelves::Instance().Update();
    });

    SDKManager& sdk = SDKManager::Instance();
    sdk.MyIAPSDK.QuerySubsPurchasesAsync([this](const QuerySubsInfo& answer) {
        subscriptions = answer;
        Player::vipGoods.OnNativeSubscribeStateChanged(answer.isFreeSubscribe || answer.isSubscribe);
        Player::vipPlusGoods.OnNativeSubscribeStateChanged(answer.isSubscribePlus);
    });
    sdk.MyIAPSDK.QueryProductDetailsAsync(
        [this](std::vector<DetailsInfo> details) { goodsList = std::move(details); });
    sdk.MyCommonSDK.IsEU([](bool isEU) { GamePlay::Instance()->IsEU = isEU; });
    process.SetComplete();
    return process;
}

std::vector<PurchaseItem*> PurchaseSystem::GetPurchaseItems(PurchaseItemType itemType) const {
    std::vector<PurchaseItem*> items;
    const bool isCurrency = itemType == PurchaseItemType::Gold || itemType == PurchaseItemType::Diamond;
    for (const auto& item : itemList) {
        const PurchaseItemData& row = *item->m_data;
        const bool isHoliday = !row.holidayName.empty() && row.holidayName != "0";
        if (row.isFree == 1 || row.type != static_cast<int>(itemType)) continue;
        if (isCurrency && (row.isShow != 1 || isHoliday)) continue;
        items.push_back(item.get());
    }
    return items;
}

PurchaseItem* PurchaseSystem::GetPurchaseItems(int ID) const {
    return FindItem(itemList, [=](const PurchaseItem& item) { return item.m_data->ID == ID; });
}

PurchaseItem* PurchaseSystem::GetPurchaseItems(const std::string& sku) const {
    if (sku.empty()) return nullptr;
    return FindItem(itemList, [&](const PurchaseItem& item) { return item.sku == sku; });
}

std::vector<PurchaseItem*> PurchaseSystem::OnShelf() const {
    std::vector<PurchaseItem*> packages = GetPurchaseItems(PurchaseItemType::GiftPackage);
    std::erase_if(packages, [](PurchaseItem* item) {
        return item->ShelfState != E_PurchaseItemState::Sheif || !item->CanBeSold();
    });
    return packages;
}

void PurchaseSystem::ConsumeOrder() {
    StorePurchases::Instance().Recover();
}

} // namespace game
