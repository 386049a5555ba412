// Opens when the player can't pay for something. Shows how much is missing and offers items that bring it.
// After a purchase, the payment is tried again.
#include <algorithm>
#include <utility>

#include "engine/frame/Timers.h"
#include "engine/scene/SceneObject.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/player/PlayerEvents.h"
#include "game/player/goods/Currencies.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/GoodsQueries.h"
#include "game/screens/shop/GoodsItemBase.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

// Returns `notShow` for `PurchaseType::Gold`. Only other play modes use this currency, and no shop sells it.
PurchaseItemType ItemTypeFor(PurchaseType currency) {
    switch (currency) {
    case PurchaseType::HunterGold: return PurchaseItemType::Gold;
    case PurchaseType::Diamond: return PurchaseItemType::Diamond;
    case PurchaseType::PVPGold: return PurchaseItemType::pvpGold;
    default: return PurchaseItemType::notShow;
    }
}

// Returns up to `maxCount` items, around the smallest one that brings enough.
std::vector<PurchaseItem*> RecommendedItems(PurchaseType currency, int64_t missingAmount, size_t maxCount) {
    const PurchaseItemType itemType = ItemTypeFor(currency);
    std::vector<PurchaseItem*> items = GoodsQueries::GetPurchaseItemsWithCurrencyRecommend(itemType);
    std::erase_if(items, [](const PurchaseItem* item) {
        const auto payment = static_cast<HunterShopGetWayType>(item->m_data->Stype);
        const bool isFreeOrVideo =
            payment == HunterShopGetWayType::free || payment == HunterShopGetWayType::video;
        // Leaves out the shop's own offers, which have a cool-down.
        return (isFreeOrVideo && item->m_data->isFree != 1) || !item->CanBeSold();
    });
    while (items.size() > maxCount) {
        const bool isTooLittle = items.front()->Contents().front().CurrencyCount < missingAmount;
        items.erase(isTooLittle ? items.begin() : items.end() - 1);
    }
    return items;
}

class CurrencyRecommendationPopUI : public UIViewBase {
  public:
    Ref<SceneObject> goldIcon, diamondIcon, tokenIcon;
    Ref<Text> MissingText;
    std::vector<Ref<GoodsItemBase>> GoldCard, DiamondCard; // `DiamondCard` is also for tokens
    Ref<SceneObject> NothingTip;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        EventCenter::GetEvent(ConstKey::Event_OnBuyCurrencyRecommendationPopUI)
            ->Register(this, &CurrencyRecommendationPopUI::OnBought);
    }

    // `args[0]`: a `Purchase` with the currency, and the missing amount as its price.
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        hasBought_ = false;
        const auto missingMoney = args.As<Purchase>();
        if (missingMoney.price == 0) return;
        const bool isGold =
            missingMoney.type == PurchaseType::HunterGold || missingMoney.type == PurchaseType::Gold;
        goldIcon->SetActive(isGold);
        diamondIcon->SetActive(missingMoney.type == PurchaseType::Diamond);
        tokenIcon->SetActive(missingMoney.type == PurchaseType::PVPGold);
        MissingText->text = FormatText(Words("money_missing"), Grouped(missingMoney.price));
        const auto items = RecommendedItems(missingMoney.type, missingMoney.price, DiamondCard.size());
        ShowItems(GoldCard, isGold ? items : std::vector<PurchaseItem*>());
        ShowItems(DiamondCard, isGold ? std::vector<PurchaseItem*>() : items);
        NothingTip->SetActive(items.empty());
    }

    // Closes the window after a purchase, once the player has seen the reward.
    void OnUpdate() override {
        const UIController& windows = UIController::Instance();
        if (hasBought_ && !windows.IsSwitching() && windows.currentUI() == windows.Get(winName)) CloseSelf();
    }

    void OnCloseComplete() override {
        UIViewBase::OnCloseComplete();
        if (std::exchange(hasBought_, false))
            AfterFrames(1, [] { EventCenter::Dispatch(ConstKey::Event_PopRewardEnd); });
        else
            RetryAfterReward({}); // forgets the payment, so that it isn't made later
    }
    void OnPhysicalBack() override { CloseSelf(); }

    REFLECT(CurrencyRecommendationPopUI, UIViewBase, goldIcon, diamondIcon, tokenIcon, MissingText, GoldCard,
            DiamondCard, NothingTip)

  private:
    void OnBought() { hasBought_ = object->ActiveInScene(); }
    static void ShowItems(const std::vector<Ref<GoodsItemBase>>& cards,
                          const std::vector<PurchaseItem*>& items) {
        for (size_t i = 0; i < cards.size(); ++i) {
            cards[i]->object->SetActive(i < items.size());
            if (i < items.size()) cards[i]->Refresh(*items[i]);
        }
    }
    bool hasBought_ = false;
};

REGISTER_COMPONENT(CurrencyRecommendationPopUI)

} // namespace
} // namespace game
