#include "game/progression/shop/GiftShelves.h"

#include <algorithm>

#include "engine/frame/Timers.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/player/HunterPlayer.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/PurchaseSystem.h"

namespace game {

namespace {

constexpr int64_t kSecondsPerHour = 3600;

bool IsSoldOut(const PurchaseItem& item, const HunterShopGiftShelf& shelfRow) {
    return item.m_data->BuyNum > 0 && shelfRow.SoldCount >= item.m_data->BuyNum;
}

bool ContainsPackage(const HuntGiftGroup& group, int itemId) {
    const auto packIds = Util::Split(group.InPack, '_');
    return std::ranges::any_of(packIds, [=](std::string_view id) { return Util::ToInt(id) == itemId; });
}

} // namespace

std::shared_ptr<HunterShopGiftShelf> GiftShelves::FindShelfRow(const PurchaseItem& item) {
    return Table<HunterShopGiftShelf>().Where(
        [id = item.m_data->ID](const HunterShopGiftShelf& row) { return row.giftID == id; });
}

void GiftShelves::RestoreShelf(PurchaseItem& item) {
    using enum E_PurchaseItemState;
    const auto shelfRow = FindShelfRow(item);
    if (!item.IsPackage()) {
        item.ShelfState = shelfRow && IsSoldOut(item, *shelfRow) ? UnSheif : Sheif;
        return;
    }
    item.ShelfState = shelfRow ? UnSheif : Lock;
    if (!shelfRow || shelfRow->isShelf != HunterShopGiftShelf::KEY_Shelf) return;
    PutOnShelf(item, shelfRow->UnShelfTime);
    const bool isSaleOver = shelfRow->UnShelfTime > 0 && shelfRow->UnShelfTime <= Deadline::Now();
    if (isSaleOver || IsSoldOut(item, *shelfRow)) UnshelfPackage(item);
}

void GiftShelves::Update() {
    const int newestGroundId = HunterPlayer::hunterPlayer->CurLockChapter;
    const int64_t now = Deadline::Now();
    std::vector<std::shared_ptr<HuntGiftGroup>> startedGroups; // the latest first
    int64_t nextGroupStart = 0;
    for (const auto& group : Table<HuntGiftGroup>().tableList()) {
        if (newestGroundId < group->GiftTourMin || newestGroundId > group->GiftTourMax) continue;
        if (group->ShelfTime <= now)
            startedGroups.push_back(group);
        else if (nextGroupStart == 0 || group->ShelfTime < nextGroupStart)
            nextGroupStart = group->ShelfTime;
    }
    std::ranges::stable_sort(startedGroups, std::greater(), &HuntGiftGroup::ShelfTime);

    for (PurchaseItem* item : PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::GiftPackage)) {
        if (item->ShelfState == E_PurchaseItemState::Sheif) continue;
        const auto shelfRow = FindShelfRow(*item);
        const int64_t saleHours = item->m_data->ShelfTime;
        const auto group = std::ranges::find_if(
            startedGroups, [&](const auto& each) { return ContainsPackage(*each, item->m_data->ID); });
        // A group puts each of its packs on sale only once.
        if (group != startedGroups.end() && now < (*group)->ShelfTime + saleHours * kSecondsPerHour &&
            (!shelfRow || shelfRow->giftGroupID != (*group)->ID))
            OfferPackage(*item, (*group)->ID, (*group)->ShelfTime + saleHours * kSecondsPerHour);
        else if (!shelfRow && item->m_data->GoodsTour >= 1 && item->m_data->GoodsTour <= newestGroundId)
            OfferPackage(*item, 0, saleHours > 0 ? now + saleHours * kSecondsPerHour : 0);
    }
    if (nextGroupStart > 0) nextGroupStart_.Set(nextGroupStart, [this] { Update(); });
}

void GiftShelves::OfferPackage(PurchaseItem& item, int groupId, int64_t endTime) {
    auto shelfRow = FindShelfRow(item);
    const bool isNewRow = !shelfRow;
    if (isNewRow) shelfRow = std::make_shared<HunterShopGiftShelf>();
    shelfRow->giftID = item.m_data->ID;
    shelfRow->isShelf = HunterShopGiftShelf::KEY_Shelf;
    shelfRow->SoldCount = 0;
    shelfRow->giftGroupID = groupId;
    shelfRow->UnShelfTime = endTime;
    if (isNewRow)
        Table<HunterShopGiftShelf>().Insert(shelfRow);
    else
        Table<HunterShopGiftShelf>().Update(shelfRow);
    PutOnShelf(item, endTime);
    EventCenter::Dispatch(ConstKey::Event_ShelfPackage, Ref(&item));
}

void GiftShelves::PutOnShelf(PurchaseItem& item, int64_t endTime) {
    item.ShelfState = E_PurchaseItemState::Sheif;
    item.UnShelfTime = endTime;
    if (endTime > 0) item.saleEnd_.Set(endTime, [&item] { UnshelfPackage(item); });
}

void GiftShelves::UnshelfPackage(PurchaseItem& item) {
    item.ShelfState = E_PurchaseItemState::UnSheif;
    item.saleEnd_.Clear();
    if (auto shelfRow = FindShelfRow(item)) {
        shelfRow->isShelf = HunterShopGiftShelf::KEY_UnShelf;
        Table<HunterShopGiftShelf>().Update(shelfRow);
    }
    // Raises the event in the next frame: if the pack has just sold out, the sale is still in a transaction.
    AfterFrames(1, [endedItem = Ref(&item)] {
        if (endedItem) EventCenter::Dispatch(ConstKey::Event_UnShelfPackage, endedItem);
    });
}

void GiftShelves::UnshelfEnded() {
    for (PurchaseItem* item : PurchaseSystem::Instance().OnShelf())
        if (item->UnShelfTime > 0 && item->UnShelfTime <= Deadline::Now()) UnshelfPackage(*item);
}

void GiftShelves::CountSale(PurchaseItem& item) {
    if (item.m_data->BuyNum <= 0) return;
    auto shelfRow = FindShelfRow(item);
    if (!shelfRow) {
        shelfRow = std::make_shared<HunterShopGiftShelf>();
        shelfRow->giftID = item.m_data->ID;
        Table<HunterShopGiftShelf>().Insert(shelfRow);
    }
    ++shelfRow->SoldCount;
    Table<HunterShopGiftShelf>().Update(shelfRow);
    if (IsSoldOut(item, *shelfRow)) UnshelfPackage(item);
}

} // namespace game
