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
    int nextCooldownIndex = 0;
    for (const auto& shopRow : Table<HunterShop>().tableList()) {
        if (shopRow->Type != static_cast<int>(type)) continue;
        shopRow->hunterShopType = type;
        shopRow->hunterShopGetWayType = static_cast<HunterShopGetWayType>(shopRow->Stype);
        HunterShopOffer offer{.HunterShop = shopRow, .Index = static_cast<int>(offers.size())};
        const bool isFree = offer.PaymentType() == HunterShopGetWayType::free ||
                            offer.PaymentType() == HunterShopGetWayType::video;
        if (isFree) offer.cooldownIndex = nextCooldownIndex++;
        if (type == HunterShopType::Chest) {
            offer.huntingChest = Row<HuntingChest>(shopRow->chestID);
            if (shopRow->isShow != 1 || !offer.huntingChest || offer.huntingChest->tour != 1) continue;
        }
        offers.push_back(std::move(offer));
    }
    return offers;
}

// ---- Discounts ----

Kept<int> HunterShopOffer::StoredDiscountsLeft() const {
    return KeptDiscounts(Player::player->UID, HunterShop->ID, HunterShop->SaleNum);
}

int HunterShopOffer::DiscountsLeft() const {
    if (HunterShop->BuyNum != -1 || HunterShop->SaleNum <= 0) return 0;
    return StoredDiscountsLeft();
}

void HunterShopOffer::UseDiscount() const {
    if (const int discountsLeft = DiscountsLeft(); discountsLeft > 0)
        StoredDiscountsLeft() = discountsLeft - 1;
}

HunterShopOffer::Terms HunterShopOffer::CurrentTerms() const {
    const bool isGold = HunterShop->hunterShopType == HunterShopType::Gold;
    Terms terms{.cost = HunterShop->Order,
                .fullCost = HunterShop->Order,
                .amount = static_cast<float>(isGold ? HunterShop->hunterGold : HunterShop->diamond)};
    const PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(HunterShop->ID);
    terms.isDouble = PaymentType() == HunterShopGetWayType::cash && item && item->IsDoubled();
    const std::vector<std::string_view> saleParts = Util::Split(HunterShop->OnSale, '_');
    // Discounts apply only to gold that costs diamonds, and to other items that cost money.
    const bool canBeOnSale =
        PaymentType() == (isGold ? HunterShopGetWayType::diamond : HunterShopGetWayType::cash);
    if (!canBeOnSale || terms.isDouble || saleParts.size() != 2 || DiscountsLeft() <= 0) return terms;
    const int saleType = Util::ToInt(saleParts[0]);
    const float saleFraction = Util::ToFloat(saleParts[1]);
    if (saleType == 1 && isGold)
        terms.cost = static_cast<float>(static_cast<int>(terms.fullCost * (1 - saleFraction)));
    if (saleType == 2) terms.amount += terms.bonus = saleFraction * terms.amount;
    return terms;
}

// ---- Deals ----

int64_t HunterShopOffer::AvailableAt() const {
    const auto itemType = static_cast<PurchaseItemType>(HunterShop->Type); // both enums have the same numbers
    const bool isFree =
        PaymentType() == HunterShopGetWayType::free || PaymentType() == HunterShopGetWayType::video;
    return isFree ? HunterShopSystem::OfferReturnTime(itemType, cooldownIndex) : 0;
}

Rewards HunterShopOffer::GrantContents(float amount) const {
    if (huntingChest) return Chests().OpenChest(*huntingChest);
    const bool isGold = HunterShop->hunterShopType == HunterShopType::Gold;
    const HunterChestInfo reward{.AwardType = ChestAwardType::Currency,
                                 .CurrencyID = isGold ? "gold" : "diamond",
                                 .CurrencyCount = static_cast<int>(amount)};
    HuntingChestSystem::Grant(reward);
    return {reward};
}

Rewards HunterShopOffer::Take() {
    Rewards rewards;
    const bool isFree =
        PaymentType() == HunterShopGetWayType::free || PaymentType() == HunterShopGetWayType::video;
    if (isFree)
        HunterShopSystem::TakeOffer(static_cast<PurchaseItemType>(HunterShop->Type), cooldownIndex,
                                    HunterShop->RefreshType,
                                    [&] { rewards = GrantContents(CurrentTerms().amount); });
    return rewards;
}

Rewards HunterShopOffer::BuyForDiamonds() {
    const Terms terms = CurrentTerms();
    const auto cost = static_cast<int64_t>(terms.cost);
    Rewards rewards;
    if (PaymentType() != HunterShopGetWayType::diamond || cost <= 0) return rewards;
    InTransaction([&] {
        if (Player::player->diamond.Spend(cost)) rewards = GrantContents(terms.amount);
    });
    if (!rewards.empty()) UseDiscount();
    return rewards;
}

void HunterShopOffer::BuyForMoney(const std::string& sourceWindow, PurchaseItem::Done onBought) {
    PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(HunterShop->ID);
    if (!item || PaymentType() != HunterShopGetWayType::cash) return;
    // The order stores the bonus, so it isn't lost if the game is restarted before the store answers.
    const Terms terms = CurrentTerms();
    const float usualMultiplier = std::exchange(
        item->SpecialDisCount, terms.bonus > 0 ? terms.amount / (terms.amount - terms.bonus) : 1);
    item->BuyIap(sourceWindow, [offer = *this, onBought = std::move(onBought)](const Rewards& rewards) {
        offer.UseDiscount();
        if (onBought) onBought(rewards);
    });
    item->SpecialDisCount = usualMultiplier;
}

} // namespace game
