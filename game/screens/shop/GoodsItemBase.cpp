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
    const bool isOther = m_purchaseItem != &item;
    m_purchaseItem = &item;
    if (titleText) titleText->text = Words(item.m_data->nameIndex);
    const PurchaseItem::Rewards contents = item.Contents();
    if (countText && item.m_data->type == static_cast<int>(PurchaseItemType::RolePoint))
        countText->text = Grouped(Util::ToInt(Util::Split(item.m_data->Talent, '_').front()));
    else if (countText && !contents.empty())
        countText->text = Grouped(contents.front().CurrencyCount);
    if (image && isOther) ShowPicture(image, "Gift/" + item.m_data->icon);
    CheckOffer();
}

void GoodsItemBase::CheckOffer() {
    const bool isOffer = Way() == HunterShopGetWayType::free || Way() == HunterShopGetWayType::video;
    const auto kind = static_cast<PurchaseItemType>(m_purchaseItem->m_data->type);
    const int64_t backAt = isOffer ? HunterShopSystem::OfferReturnTime(kind, slot) : 0;
    coolDownEnd_.Clear();
    if (backAt != 0) {
        if (timeBtnText) Countdown::Show(timeBtnText, backAt);
        coolDownEnd_.Set(backAt, [this] {
            CheckOffer();
            EventCenter::Dispatch(ConstKey::Event_RefreshGiftBagUIRedDot);
        });
    }
    ShowOffer(backAt == 0);
}

void GoodsItemBase::ShowOffer(bool isBack) {
    using enum HunterShopGetWayType;
    auto showIf = [](const auto& part, bool shown) {
        if (part) ObjectOf(part.Get())->SetActive(shown);
    };
    showIf(buyButton, Way() == cash);
    showIf(diamondBtn, Way() == diamond);
    showIf(freeBtn, isBack && Way() == free);
    showIf(videoBtn, isBack && Way() == video);
    showIf(timeBtn, !isBack);
    showIf(Tip, isBack && (Way() == free || Way() == video));
    if (priceText) priceText->text = m_purchaseItem->IapPrice();
    if (diamondBtnText)
        ShowPrice(diamondBtnText, m_purchaseItem->DiamondPrice(), HunterPlayer::hunterPlayer->HunterDiamond);
}

void GoodsItemBase::OnClockRunning(double seconds) {
    if (priceText) priceText->text = TimeUtil::GetRefreshTime(seconds);
}

void GoodsItemBase::Report(int64_t change, const char* type, const char* reason) {
    AnalyticsSDKManager::AnalyticsEvent(
        "currency_change", E_AnalyticsType::QarnData,
        {{"change_count", "+" + std::to_string(change)}, {"change_type", type}, {"change_reason", reason}});
}

// Tells `CurrencyRecommendationPopUI` about the purchase. If money was bought outside the shop, also reports
// it to analytics.
void GoodsItemBase::ReportPurchase(const PurchaseItem& item, const PurchaseItem::Rewards& rewards) {
    const auto kind = static_cast<PurchaseItemType>(item.m_data->type);
    const bool isMoney = kind == PurchaseItemType::Gold || kind == PurchaseItemType::Diamond;
    if (isMoney && item.m_data->isFree != 1 &&
        UIController::Instance().GetCurrentBGWin() != WinName::GiftBagUI)
        Report(rewards.front().CurrencyCount, kind == PurchaseItemType::Gold ? "cash" : "gold",
               "currencyRecommend_pop");
    EventCenter::Dispatch(ConstKey::Event_OnBuyCurrencyRecommendationPopUI);
}

void GoodsItemBase::Buy() {
    if (m_purchaseItem) Buy(*m_purchaseItem);
}

void GoodsItemBase::Buy(PurchaseItem& item) {
    // The video or the store may answer after the window has closed. The player still gets the item.
    auto done = [card = Ref<GoodsItemBase>(this), &item](const PurchaseItem::Rewards& rewards) {
        if (card && !rewards.empty()) card->onBuySuccess(item, rewards);
        EventCenter::Dispatch(ConstKey::Event_RefreshGiftBagUI);
        if (!rewards.empty()) ReportPurchase(item, rewards);
    };
    if (auto* free = dynamic_cast<FreeTimerPurchaseItem*>(&item)) return free->BuyFree(done);
    auto take = [done, &item, slot = slot] { done(Shop().TakeOffer(item, slot)); };
    switch (static_cast<HunterShopGetWayType>(item.m_data->Stype)) {
    case HunterShopGetWayType::free: return take();
    case HunterShopGetWayType::video:
        return UIAdsController::Instance().Offer(ways_.video, ways_.videoPlace, take);
    case HunterShopGetWayType::diamond: return item.BuyItemUseDiamond(ways_.place, done);
    default: return item.BuyIap(ways_.place, done);
    }
}

} // namespace game
