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

constexpr int64_t kHour = 3600;

bool IsSoldOut(const PurchaseItem& item, const HunterShopGiftShelf& row) {
    return item.m_data->BuyNum > 0 && row.SoldCount >= item.m_data->BuyNum;
}

bool Holds(const HuntGiftGroup& group, int item) {
    const auto packages = Util::Split(group.InPack, '_');
    return std::ranges::any_of(packages, [=](std::string_view id) { return Util::ToInt(id) == item; });
}

} // namespace

std::shared_ptr<HunterShopGiftShelf> GiftShelves::RowOf(const PurchaseItem& item) {
    return Table<HunterShopGiftShelf>().Where(
        [id = item.m_data->ID](const HunterShopGiftShelf& row) { return row.giftID == id; });
}

void GiftShelves::RestoreShelf(PurchaseItem& item) {
    using enum E_PurchaseItemState;
    const auto row = RowOf(item);
    if (!item.IsPackage()) {
        item.ShelfState = row && IsSoldOut(item, *row) ? UnSheif : Sheif;
        return;
    }
    item.ShelfState = row ? UnSheif : Lock;
    if (!row || row->isShelf != HunterShopGiftShelf::KEY_Shelf) return;
    PutOnShelf(item, row->UnShelfTime);
    const bool isOver = row->UnShelfTime > 0 && row->UnShelfTime <= Deadline::Now();
    if (isOver || IsSoldOut(item, *row)) UnshelfPackage(item);
}

void GiftShelves::Update() {
    const int ground = HunterPlayer::hunterPlayer->CurLockChapter;
    const int64_t now = Deadline::Now();
    std::vector<std::shared_ptr<HuntGiftGroup>> started; // the latest first
    int64_t next = 0;
    for (const auto& group : Table<HuntGiftGroup>().tableList()) {
        if (ground < group->GiftTourMin || ground > group->GiftTourMax) continue;
        if (group->ShelfTime <= now)
            started.push_back(group);
        else if (next == 0 || group->ShelfTime < next)
            next = group->ShelfTime;
    }
    std::ranges::stable_sort(started, std::greater(), &HuntGiftGroup::ShelfTime);

    for (PurchaseItem* item : PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::GiftPackage)) {
        if (item->ShelfState == E_PurchaseItemState::Sheif) continue;
        const auto row = RowOf(*item);
        const int64_t hours = item->m_data->ShelfTime;
        const auto group =
            std::ranges::find_if(started, [&](const auto& each) { return Holds(*each, item->m_data->ID); });
        // A group puts each of its packs on sale only once.
        if (group != started.end() && now < (*group)->ShelfTime + hours * kHour &&
            (!row || row->giftGroupID != (*group)->ID))
            Offer(*item, (*group)->ID, (*group)->ShelfTime + hours * kHour);
        else if (!row && item->m_data->GoodsTour >= 1 && item->m_data->GoodsTour <= ground)
            Offer(*item, 0, hours > 0 ? now + hours * kHour : 0);
    }
    if (next > 0) nextGroup_.Set(next, [this] { Update(); });
}

void GiftShelves::Offer(PurchaseItem& item, int group, int64_t until) {
    auto row = RowOf(item);
    const bool isNew = !row;
    if (isNew) row = std::make_shared<HunterShopGiftShelf>();
    row->giftID = item.m_data->ID;
    row->isShelf = HunterShopGiftShelf::KEY_Shelf;
    row->SoldCount = 0;
    row->giftGroupID = group;
    row->UnShelfTime = until;
    if (isNew)
        Table<HunterShopGiftShelf>().Insert(row);
    else
        Table<HunterShopGiftShelf>().Update(row);
    PutOnShelf(item, until);
    EventCenter::Dispatch(ConstKey::Event_ShelfPackage, Ref(&item));
}

void GiftShelves::PutOnShelf(PurchaseItem& item, int64_t until) {
    item.ShelfState = E_PurchaseItemState::Sheif;
    item.UnShelfTime = until;
    if (until > 0) item.unshelf_.Set(until, [&item] { UnshelfPackage(item); });
}

void GiftShelves::UnshelfPackage(PurchaseItem& item) {
    item.ShelfState = E_PurchaseItemState::UnSheif;
    item.unshelf_.Clear();
    if (auto row = RowOf(item)) {
        row->isShelf = HunterShopGiftShelf::KEY_UnShelf;
        Table<HunterShopGiftShelf>().Update(row);
    }
    // Raises the event in the next frame: if the pack has just sold out, the sale is still in a transaction.
    AfterFrames(1, [ended = Ref(&item)] {
        if (ended) EventCenter::Dispatch(ConstKey::Event_UnShelfPackage, ended);
    });
}

void GiftShelves::UnshelfEnded() {
    for (PurchaseItem* item : PurchaseSystem::Instance().OnShelf())
        if (item->UnShelfTime > 0 && item->UnShelfTime <= Deadline::Now()) UnshelfPackage(*item);
}

void GiftShelves::CountSale(PurchaseItem& item) {
    if (item.m_data->BuyNum <= 0) return;
    auto row = RowOf(item);
    if (!row) {
        row = std::make_shared<HunterShopGiftShelf>();
        row->giftID = item.m_data->ID;
        Table<HunterShopGiftShelf>().Insert(row);
    }
    ++row->SoldCount;
    Table<HunterShopGiftShelf>().Update(row);
    if (IsSoldOut(item, *row)) UnshelfPackage(item);
}

} // namespace game
