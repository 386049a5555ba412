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

void Watch(RewardAdsType video, const std::string& placement, std::function<void()> watched) {
    UIAdsController& ads = UIAdsController::Instance();
    if (ads.CanPlay(video))
        ads.ShowAds(video, placement, std::move(watched));
    else
        BlackFlyTipSpawner::Show(Words("New003"));
}

} // namespace

void FreeTimerPurchaseItem::BuyFree(Done done) {
    Watch(RewardAdsType::Shop, "Shop", [this, done = std::move(done)] {
        const std::string first = Contents().empty() ? "" : Contents()[0].CurrencyID;
        auto constants = Row<Constant>(12);
        if (constants && first == "diamond") SpecialDisCount = Util::ToFloat(constants->value1);
        if (constants && first == "pvpGold") SpecialDisCount = Util::ToFloat(constants->value2);
        Claim([&done](const Rewards& rewards) {
            EventCenter::Dispatch(ConstKey::Newbie_ReceiveFreeDiamond);
            if (done) done(rewards);
        });
    });
}

void FreeTimerPurchaseItem::BuyFree(RewardAdsType video, Done done) {
    UIAdsController& ads = UIAdsController::Instance();
    if (!ads.CanPlay(video)) return Claim(done);
    ads.ShowAds(video, ToText(video), [this, done = std::move(done)] { Claim(done); });
}

void FreeTimerPurchaseItem::Claim(const Done& done) {
    const Rewards rewards = Grant(SpecialDisCount);
    StorePurchases::PlaySound();
    if (done) done(rewards);
}

void FreeTimerPurchaseItem::HuntBuyFree(std::function<void()> watched) {
    if (UIAdsController::Instance().CanPlay(RewardAdsType::Shop))
        AnalyticsSDKManager::AnalyticsEvent("ad_button_click", E_AnalyticsType::QarnData,
                                            {{"ad_type", "rewarded_video"}, {"ad_id", "Shop"}});
    Watch(RewardAdsType::Shop, "Shop", std::move(watched));
}

std::unique_ptr<FreeTimerPurchaseItem> FreeTimerPurchaseItem::CloneSelf() const {
    return std::make_unique<FreeTimerPurchaseItem>(m_data);
}

void FreeTimerPurchaseItem::OnClockEnd() {
    EventCenter::Dispatch(ConstKey::Event_RefreshFreePurchaseTip);
}

PurchaseItem::Rewards FreeTimerPurchaseItem::Grant(float times) {
    return Unpack((times == 0 ? 1 : times) * static_cast<float>(GamePlay::Instance()->addRewardPercent));
}

} // namespace game
