#include "game/screens/shop/GoodsItemBase.h"

#include "engine/scene/SceneObject.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/FreeTimerPurchaseItem.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/time/TimeUtil.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {

void GoodsItemBase::Refresh(PurchaseItem& item) {
    const bool isNewItem = m_purchaseItem != &item;
    m_purchaseItem = &item;
    if (titleText) titleText->text = Words(item.m_data->nameIndex);
    const PurchaseItem::Rewards contents = item.Contents();
    if (countText && item.m_data->type == static_cast<int>(PurchaseItemType::RolePoint))
        countText->text = Grouped(Util::ToInt(Util::Split(item.m_data->Talent, '_').front()));
    else if (countText && !contents.empty())
        countText->text = Grouped(contents.front().CurrencyCount);
    if (image && isNewItem) ShowPicture(image, "Gift/" + item.m_data->icon);
    UpdateOffer();
}

void GoodsItemBase::UpdateOffer() {
    const bool isFreeOrVideo =
        Payment() == HunterShopGetWayType::free || Payment() == HunterShopGetWayType::video;
    const auto itemType = static_cast<PurchaseItemType>(m_purchaseItem->m_data->type);
    const int64_t offerReturnTime = isFreeOrVideo ? HunterShopSystem::OfferReturnTime(itemType, slot) : 0;
    coolDownEnd_.Clear();
    if (offerReturnTime != 0) {
        if (timeBtnText) Countdown::Show(timeBtnText, offerReturnTime);
        coolDownEnd_.Set(offerReturnTime, [this] {
            UpdateOffer();
            EventCenter::Dispatch(ConstKey::Event_RefreshGiftBagUIRedDot);
        });
    }
    ShowOffer(offerReturnTime == 0);
}

void GoodsItemBase::ShowOffer(bool isAvailable) {
    using enum HunterShopGetWayType;
    auto setShown = [](const auto& element, bool isShown) {
        if (element) ObjectOf(element.Get())->SetActive(isShown);
    };
    setShown(buyButton, Payment() == cash);
    setShown(diamondBtn, Payment() == diamond);
    setShown(freeBtn, isAvailable && Payment() == free);
    setShown(videoBtn, isAvailable && Payment() == video);
    setShown(timeBtn, !isAvailable);
    setShown(Tip, isAvailable && (Payment() == free || Payment() == video));
    if (priceText) priceText->text = m_purchaseItem->IapPrice();
    if (diamondBtnText)
        ShowPrice(diamondBtnText, m_purchaseItem->DiamondPrice(), HunterPlayer::hunterPlayer->HunterDiamond);
}

void GoodsItemBase::OnClockRunning(double seconds) {
    if (priceText) priceText->text = TimeUtil::GetRefreshTime(seconds);
}

void GoodsItemBase::ReportMoney(int64_t amount, const char* currencyName, const char* reason) {
    AnalyticsSDKManager::AnalyticsEvent("currency_change", E_AnalyticsType::QarnData,
                                        {{"change_count", "+" + std::to_string(amount)},
                                         {"change_type", currencyName},
                                         {"change_reason", reason}});
}

// Tells `CurrencyRecommendationPopUI` about the purchase. If money was bought outside the shop, also reports
// it to analytics.
void GoodsItemBase::ReportPurchase(const PurchaseItem& item, const PurchaseItem::Rewards& rewards) {
    const auto itemType = static_cast<PurchaseItemType>(item.m_data->type);
    const bool isMoney = itemType == PurchaseItemType::Gold || itemType == PurchaseItemType::Diamond;
    if (isMoney && item.m_data->isFree != 1 &&
        UIController::Instance().GetCurrentBGWin() != WinName::GiftBagUI)
        ReportMoney(rewards.front().CurrencyCount, itemType == PurchaseItemType::Gold ? "cash" : "gold",
                    "currencyRecommend_pop");
    EventCenter::Dispatch(ConstKey::Event_OnBuyCurrencyRecommendationPopUI);
}

void GoodsItemBase::Buy() {
    if (m_purchaseItem) Buy(*m_purchaseItem);
}

void GoodsItemBase::Buy(PurchaseItem& item) {
    // The video or the store may answer after the window has closed. The player still gets the item.
    auto onRewards = [card = Ref<GoodsItemBase>(this), &item](const PurchaseItem::Rewards& rewards) {
        if (card && !rewards.empty()) card->onBuySuccess(item, rewards);
        EventCenter::Dispatch(ConstKey::Event_RefreshGiftBagUI);
        if (!rewards.empty()) ReportPurchase(item, rewards);
    };
    if (auto* freeItem = dynamic_cast<FreeTimerPurchaseItem*>(&item)) return freeItem->BuyFree(onRewards);
    auto takeOffer = [onRewards, &item, slot = slot] { onRewards(Shop().TakeOffer(item, slot)); };
    switch (static_cast<HunterShopGetWayType>(item.m_data->Stype)) {
    case HunterShopGetWayType::free: return takeOffer();
    case HunterShopGetWayType::video:
        return UIAdsController::Instance().Offer(purchaseContext_.videoSlot, purchaseContext_.videoPlacement,
                                                 takeOffer);
    case HunterShopGetWayType::diamond:
        return item.BuyItemUseDiamond(purchaseContext_.returnPlace, onRewards);
    default: return item.BuyIap(purchaseContext_.returnPlace, onRewards);
    }
}

} // namespace game
