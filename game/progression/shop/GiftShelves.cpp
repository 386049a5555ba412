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

bool IsSoldOut(const PurchaseItem& good, const HunterShopGiftShelf& row) {
    return good.m_data->BuyNum > 0 && row.SoldCount >= good.m_data->BuyNum;
}

bool Holds(const HuntGiftGroup& group, int good) {
    const auto packages = Util::Split(group.InPack, '_');
    return std::ranges::any_of(packages, [=](std::string_view id) { return Util::ToInt(id) == good; });
}

} // namespace

std::shared_ptr<HunterShopGiftShelf> GiftShelves::RowOf(const PurchaseItem& good) {
    return Table<HunterShopGiftShelf>().Where(
        [id = good.m_data->ID](const HunterShopGiftShelf& row) { return row.giftID == id; });
}

void GiftShelves::RestoreShelf(PurchaseItem& good) {
    using enum E_PurchaseItemState;
    const auto row = RowOf(good);
    if (!good.IsPackage()) {
        good.ShelfState = row && IsSoldOut(good, *row) ? UnSheif : Sheif;
        return;
    }
    good.ShelfState = row ? UnSheif : Lock;
    if (!row || row->isShelf != HunterShopGiftShelf::KEY_Shelf) return;
    PutOnShelf(good, row->UnShelfTime);
    const bool isOver = row->UnShelfTime > 0 && row->UnShelfTime <= Deadline::Now();
    if (isOver || IsSoldOut(good, *row)) UnshelfPackage(good);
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

    for (PurchaseItem* good : PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::GiftPackage)) {
        if (good->ShelfState == E_PurchaseItemState::Sheif) continue;
        const auto row = RowOf(*good);
        const int64_t hours = good->m_data->ShelfTime;
        const auto group =
            std::ranges::find_if(started, [&](const auto& each) { return Holds(*each, good->m_data->ID); });
        // A group puts each of its packs on sale only once.
        if (group != started.end() && now < (*group)->ShelfTime + hours * kHour &&
            (!row || row->giftGroupID != (*group)->ID))
            Offer(*good, (*group)->ID, (*group)->ShelfTime + hours * kHour);
        else if (!row && good->m_data->GoodsTour >= 1 && good->m_data->GoodsTour <= ground)
            Offer(*good, 0, hours > 0 ? now + hours * kHour : 0);
    }
    if (next > 0) nextGroup_.Set(next, [this] { Update(); });
}

void GiftShelves::Offer(PurchaseItem& good, int group, int64_t until) {
    auto row = RowOf(good);
    const bool isNew = !row;
    if (isNew) row = std::make_shared<HunterShopGiftShelf>();
    row->giftID = good.m_data->ID;
    row->isShelf = HunterShopGiftShelf::KEY_Shelf;
    row->SoldCount = 0;
    row->giftGroupID = group;
    row->UnShelfTime = until;
    if (isNew)
        Table<HunterShopGiftShelf>().Insert(row);
    else
        Table<HunterShopGiftShelf>().Update(row);
    PutOnShelf(good, until);
    EventCenter::Dispatch(ConstKey::Event_ShelfPackage, Ref(&good));
}

void GiftShelves::PutOnShelf(PurchaseItem& good, int64_t until) {
    good.ShelfState = E_PurchaseItemState::Sheif;
    good.UnShelfTime = until;
    if (until > 0) good.unshelf_.Set(until, [&good] { UnshelfPackage(good); });
}

void GiftShelves::UnshelfPackage(PurchaseItem& good) {
    good.ShelfState = E_PurchaseItemState::UnSheif;
    good.unshelf_.Clear();
    if (auto row = RowOf(good)) {
        row->isShelf = HunterShopGiftShelf::KEY_UnShelf;
        Table<HunterShopGiftShelf>().Update(row);
    }
    // Raises the event in the next frame: if the pack has just sold out, the sale is still in a transaction.
    AfterFrames(1, [ended = Ref(&good)] {
        if (ended) EventCenter::Dispatch(ConstKey::Event_UnShelfPackage, ended);
    });
}

void GiftShelves::UnshelfEnded() {
    for (PurchaseItem* good : PurchaseSystem::Instance().OnShelf())
        if (good->UnShelfTime > 0 && good->UnShelfTime <= Deadline::Now()) UnshelfPackage(*good);
}

void GiftShelves::CountSale(PurchaseItem& good) {
    if (good.m_data->BuyNum <= 0) return;
    auto row = RowOf(good);
    if (!row) {
        row = std::make_shared<HunterShopGiftShelf>();
        row->giftID = good.m_data->ID;
        Table<HunterShopGiftShelf>().Insert(row);
    }
    ++row->SoldCount;
    Table<HunterShopGiftShelf>().Update(row);
    if (IsSoldOut(good, *row)) UnshelfPackage(good);
}

} // namespace game
