#include "game/progression/shop/FreeTimerPurchaseItem.h"

#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/progression/shop/StorePurchases.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"

namespace game {

namespace {

void ShowVideo(RewardAdsType adSlotType, const std::string& placement, std::function<void()> onWatched) {
    UIAdsController& ads = UIAdsController::Instance();
    if (ads.CanPlay(adSlotType))
        ads.ShowAds(adSlotType, placement, std::move(onWatched));
    else
        BlackFlyTipSpawner::Show(Words("New003"));
}

} // namespace

void FreeTimerPurchaseItem::BuyFree(Done onReceived) {
    ShowVideo(RewardAdsType::Shop, "Shop", [this, onReceived = std::move(onReceived)] {
        const std::string firstCurrency = Contents().empty() ? "" : Contents()[0].CurrencyID;
        auto constants = Row<Constant>(12);
        if (constants && firstCurrency == "diamond") SpecialDisCount = Util::ToFloat(constants->value1);
        if (constants && firstCurrency == "pvpGold") SpecialDisCount = Util::ToFloat(constants->value2);
        ClaimItem([&onReceived](const Rewards& rewards) {
            EventCenter::Dispatch(ConstKey::Newbie_ReceiveFreeDiamond);
            if (onReceived) onReceived(rewards);
        });
    });
}

void FreeTimerPurchaseItem::BuyFree(RewardAdsType adSlotType, Done onReceived) {
    UIAdsController& ads = UIAdsController::Instance();
    if (!ads.CanPlay(adSlotType)) return ClaimItem(onReceived);
    ads.ShowAds(adSlotType, ToText(adSlotType),
                [this, onReceived = std::move(onReceived)] { ClaimItem(onReceived); });
}

void FreeTimerPurchaseItem::ClaimItem(const Done& onReceived) {
    const Rewards rewards = Grant(SpecialDisCount);
    StorePurchases::PlaySound();
    if (onReceived) onReceived(rewards);
}

void FreeTimerPurchaseItem::HuntBuyFree(std::function<void()> onWatched) {
    if (UIAdsController::Instance().CanPlay(RewardAdsType::Shop))
        AnalyticsSDKManager::AnalyticsEvent("ad_button_click", E_AnalyticsType::QarnData,
                                            {{"ad_type", "rewarded_video"}, {"ad_id", "Shop"}});
    ShowVideo(RewardAdsType::Shop, "Shop", std::move(onWatched));
}

std::unique_ptr<FreeTimerPurchaseItem> FreeTimerPurchaseItem::CloneSelf() const {
    return std::make_unique<FreeTimerPurchaseItem>(m_data);
}

void FreeTimerPurchaseItem::OnClockEnd() {
    EventCenter::Dispatch(ConstKey::Event_RefreshFreePurchaseTip);
}

PurchaseItem::Rewards FreeTimerPurchaseItem::Grant(float multiplier) {
    return Unpack((multiplier == 0 ? 1 : multiplier) *
                  static_cast<float>(GamePlay::Instance()->addRewardPercent));
}

} // namespace game
