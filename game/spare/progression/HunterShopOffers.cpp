#include "game/spare/progression/HunterShopOffers.h"

#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/PurchaseSystem.h"

namespace game {

using Rewards = PurchaseItem::Rewards;

std::vector<HunterShopOffer> OffersOf(HunterShopType type) {
    std::vector<HunterShopOffer> offers;
    int slot = 0;
    for (const auto& row : Table<HunterShop>().tableList()) {
        if (row->Type != static_cast<int>(type)) continue;
        row->hunterShopType = type;
        row->hunterShopGetWayType = static_cast<HunterShopGetWayType>(row->Stype);
        HunterShopOffer offer{.HunterShop = row, .Index = static_cast<int>(offers.size())};
        const bool isFree =
            offer.Way() == HunterShopGetWayType::free || offer.Way() == HunterShopGetWayType::video;
        if (isFree) offer.slot = slot++;
        if (type == HunterShopType::Chest) {
            offer.huntingChest = Row<HuntingChest>(row->chestID);
            if (row->isShow != 1 || !offer.huntingChest || offer.huntingChest->tour != 1) continue;
        }
        offers.push_back(std::move(offer));
    }
    return offers;
}

// ---- Discounts ----

Kept<int> HunterShopOffer::Discounts() const {
    return KeptDiscounts(Player::player->UID, HunterShop->ID, HunterShop->SaleNum);
}

int HunterShopOffer::DiscountsLeft() const {
    if (HunterShop->BuyNum != -1 || HunterShop->SaleNum <= 0) return 0;
    return Discounts();
}

void HunterShopOffer::CountDiscount() const {
    if (const int left = DiscountsLeft(); left > 0) Discounts() = left - 1;
}

HunterShopOffer::Terms HunterShopOffer::Now() const {
    const bool isGold = HunterShop->hunterShopType == HunterShopType::Gold;
    Terms terms{.cost = HunterShop->Order,
                .before = HunterShop->Order,
                .get = static_cast<float>(isGold ? HunterShop->hunterGold : HunterShop->diamond)};
    const PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(HunterShop->ID);
    terms.isDouble = Way() == HunterShopGetWayType::cash && item && item->IsDoubled();
    const std::vector<std::string_view> sale = Util::Split(HunterShop->OnSale, '_');
    // Discounts apply only to gold that costs diamonds, and to other items that cost money.
    const bool isSale = Way() == (isGold ? HunterShopGetWayType::diamond : HunterShopGetWayType::cash);
    if (!isSale || terms.isDouble || sale.size() != 2 || DiscountsLeft() <= 0) return terms;
    const int kind = Util::ToInt(sale[0]);
    const float share = Util::ToFloat(sale[1]);
    if (kind == 1 && isGold) terms.cost = static_cast<float>(static_cast<int>(terms.before * (1 - share)));
    if (kind == 2) terms.get += terms.extra = share * terms.get;
    return terms;
}

// ---- Deals ----

int64_t HunterShopOffer::AvailableAt() const {
    const auto kind = static_cast<PurchaseItemType>(HunterShop->Type); // both enums have the same numbers
    const bool isFree = Way() == HunterShopGetWayType::free || Way() == HunterShopGetWayType::video;
    return isFree ? HunterShopSystem::OfferReturnTime(kind, slot) : 0;
}

Rewards HunterShopOffer::Grant(float amount) const {
    if (huntingChest) return Chests().OpenChest(*huntingChest);
    const bool isGold = HunterShop->hunterShopType == HunterShopType::Gold;
    const HunterChestInfo money{.AwardType = ChestAwardType::Currency,
                                .CurrencyID = isGold ? "gold" : "diamond",
                                .CurrencyCount = static_cast<int>(amount)};
    HuntingChestSystem::Grant(money);
    return {money};
}

Rewards HunterShopOffer::Take() {
    Rewards rewards;
    const bool isFree = Way() == HunterShopGetWayType::free || Way() == HunterShopGetWayType::video;
    if (isFree)
        HunterShopSystem::TakeOffer(static_cast<PurchaseItemType>(HunterShop->Type), slot,
                                    HunterShop->RefreshType, [&] { rewards = Grant(Now().get); });
    return rewards;
}

Rewards HunterShopOffer::BuyForDiamonds() {
    const Terms terms = Now();
    const auto cost = static_cast<int64_t>(terms.cost);
    Rewards rewards;
    if (Way() != HunterShopGetWayType::diamond || cost <= 0) return rewards;
    InTransaction([&] {
        if (Player::player->diamond.Spend(cost)) rewards = Grant(terms.get);
    });
    if (!rewards.empty()) CountDiscount();
    return rewards;
}

void HunterShopOffer::BuyForMoney(const std::string& place, PurchaseItem::Done done) {
    PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(HunterShop->ID);
    if (!item || Way() != HunterShopGetWayType::cash) return;
    // The order stores the bonus, so it isn't lost if the game is restarted before the store answers.
    const Terms terms = Now();
    const float usual =
        std::exchange(item->SpecialDisCount, terms.extra > 0 ? terms.get / (terms.get - terms.extra) : 1);
    item->BuyIap(place, [offer = *this, done = std::move(done)](const Rewards& rewards) {
        offer.CountDiscount();
        if (done) done(rewards);
    });
    item->SpecialDisCount = usual;
}

} // namespace game
