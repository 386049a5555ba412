#include "game/progression/ads/UIAdsController.h"

#include <iterator>

#include "engine/frame/Time.h"
#include "engine/services/Preferences.h"
#include "game/core/Common.h"
#include "game/core/ConstKey.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/online/phone/SDKManager.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/Player.h"
#include "game/presentation/sound/AudioController.h"
#include "game/time/Clock.h"
#include "game/time/TimeUtil.h"
#include "game/time/TimerMgr.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"

namespace game {

namespace {

using Reports = AnalyticsSDKManager;

constexpr double kSecondsPerDay = 86400;
constexpr float kMaxAdSeconds = 30;

using enum RewardAdsType;
constexpr int kEndless = AdsItem::kEndless;
constexpr AdsItem::Rules kSlotRules[] = {
    // Used by the hunt.
    {.type = Shop, .limitTime = kEndless, .totalTimer = 3},
    {.type = HunterMoneyDeficit, .limitTime = 40, .totalTimer = 3, .isFixed = true},
    {.type = HunterReduceChestTime, .limitTime = 40, .totalTimer = 3, .isFixed = true},
    {.type = HunterShopGetChest, .limitTime = 40, .totalTimer = 3, .isFixed = true},
    {.type = HunterShopGetDiamonds, .limitTime = 40, .totalTimer = 3, .isFixed = true},
    // Used by other play modes.
    {DiamondWindow, 10, 180, 100105, AdsItem::kPassedMission},
    {DoubleMainReward, 5, 300, 100105},
    {DoubleSideReward, 5, 120, 100105},
    {SkipLevel, 10, 60, 200103},
    {SkipMainLevel, kEndless, 0},
    {GVEEnergy, 10, 60},
    {Energy, 10, 60},
    {PVPEnergy, 20, 10},
    {.type = PveEnergyNew, .limitTime = 1, .totalTimer = 60, .isFixed = true},
    {.type = PvpEnergyNew, .limitTime = 1, .totalTimer = 60, .isFixed = true},
    {UIButton, 5, 60},
    {.type = GVEUIButton, .limitTime = 10, .totalTimer = 60, .isFixed = true},
    {SealChest, kEndless, 30},
    {MagickaChest, kEndless, 30},
    {Holiday, kEndless, 3},
    {.type = GambleFree, .limitTime = 1, .totalTimer = 30, .isFixed = true},
    {UAV, 10, 0},
    {PVPResultAds, 5, 30},
    {.type = PlayerGoven, .limitTime = 5, .totalTimer = 30, .isFixed = true},
    {PVPMainAds, 10, 30},
    {PVPMainWindow, 10, 300, 0, AdsItem::kPassedPVP},
    {.type = GVEResultAds, .limitTime = 5, .totalTimer = 30, .isFixed = true},
    {CompleteInterstitial, kEndless, 300, 100105, AdsItem::kPassedMission, AdsType::Interstitial},
    {.type = PVPWinInterstitial, .limitTime = kEndless, .totalTimer = 0, .adsType = AdsType::Interstitial},
    {.type = PVPAdsmilepost, .limitTime = 40, .totalTimer = 3, .isFixed = true},
};
constexpr size_t kHuntSlotCount = 5;

void ShowNotice(const char* textKey) {
    BlackFlyTipSpawner::Show(Words(textKey));
}

void ReportAd() {
    PayStatistics::UpdateADSCount();
    Reports::AnalyticsEvent("RewardVideo_show", E_AnalyticsType::Firebase);
    Reports::AnalyticsLookAds();
    Reports::UserAddSet("cum_ad_times", 1);
    const std::string timeText = TimeUtil::GetServerTimeNow().ToString();
    Reports::UserSetOnce("first_ad_time", timeText);
    Reports::UserSet("last_ad_time", timeText);
}

} // namespace

// ---- The day ----

UIAdsController::UIAdsController() {
    for (const AdsItem::Rules& rules : kSlotRules) dic.try_emplace(rules.type, rules);
}

void UIAdsController::Init() {
    const Clock* dayClock = Clock::Get(ConstKey::SwitchDay);
    // If more than a day is left, the device's clock was wrong when the countdown began.
    if (!dayClock || dayClock->IsTimeOut() || dayClock->GetCDTime() > kSecondsPerDay) BeginDay();
    Clock::Get(ConstKey::SwitchDay)->OnClockEnd.Add(this, &UIAdsController::BeginDay);
}

void UIAdsController::BeginDay() {
    const DateTime now = TimerMgr::Instance().GetNow();
    Clock::AddOrUpdate(ConstKey::SwitchDay, now, static_cast<int64_t>(now.Date().AddDays(1) - now) + 1);
    // The slots of other play modes are only reset if they have shown ads. Otherwise, they would store
    // needless zeros.
    for (size_t i = 0; i < std::size(kSlotRules); ++i)
        if (AdsItem& slot = dic.at(kSlotRules[i].type); i < kHuntSlotCount || slot.currentPlayTime())
            slot.Reset();
}

// ---- Videos ----

AdsItem& UIAdsController::GetAdsItem(RewardAdsType adSlotType) {
    return dic.at(adSlotType);
}

void UIAdsController::RefreshAllAds() {
    for (auto& [type, slot] : dic) slot.Refresh();
}

bool UIAdsController::CanPlay(AdsType adsType) const {
    AdSDK& sdk = SDKManager::Instance().MyAdSDK;
    if (adsType == AdsType::Reward) return sdk.IsReady(E_AdType::RewardVideoAd);
    return !Player::player->UnAdVertising && sdk.IsReady(E_AdType::InterstitialAd);
}

bool UIAdsController::CanPlay(RewardAdsType adSlotType) const {
    if (Time::realTime < lockedUntil_) {
        GameDebug::Log("广告AdsLimit");
        return false;
    }
    const AdsItem& slot = dic.at(adSlotType);
    const bool isReady = CanPlay(slot.adsType);
    GameDebug::Log("广告sdk", isReady);
    return slot.CanPlay() && isReady;
}

void UIAdsController::Offer(RewardAdsType adSlotType, const std::string& placement,
                            std::function<void()> onRewarded) {
    const AdsItem& slot = dic.at(adSlotType);
    if (!CanPlay(slot.adsType))
        BlackFlyTipSpawner::Show("No Ads Now");
    else if (slot.IsUsedUp())
        ShowNotice("hunt_133");
    if (!CanPlay(adSlotType)) return;
    for (const char* event : {"RewardVideo_request", "RewardVideo_fill"})
        Reports::AnalyticsEvent(event, E_AnalyticsType::Firebase);
    ShowAds(adSlotType, placement, std::move(onRewarded));
}

void UIAdsController::ShowAds(RewardAdsType adSlotType, const std::string& placement,
                              std::function<void()> onRewarded) {
    AdsItem& slot = dic.at(adSlotType);
    if (!CanPlay(slot.adsType)) {
        ShowNotice("hunt_133");
        slot.Refresh();
        OnCloseAds.Raise();
        return;
    }
    slot.AddPlayTime();
    ShowAdsNotSave(adSlotType, placement, std::move(onRewarded));
}

void UIAdsController::ShowAdsNotSave(RewardAdsType adSlotType, const std::string& placement,
                                     std::function<void()> onRewarded) {
    ReportAd();
    const bool isVideo = dic.at(adSlotType).adsType == AdsType::Reward;
    onRewarded_ = isVideo ? std::move(onRewarded) : nullptr; // interstitial ads have no reward
    AdSDK& sdk = SDKManager::Instance().MyAdSDK;
    (sdk.*(isVideo ? &AdSDK::ShowRewardVideoAd : &AdSDK::ShowInterstitialAd))(
        placement, [this](E_AdCallBackState state) { OnAdState(state); },
        [](double revenue) { Reports::UserSet("cum_ad_revenue", revenue); });
}

void UIAdsController::OnAdState(E_AdCallBackState state) {
    GameDebug::Log("广告得状态", state);
    AudioController& sounds = AudioController::Instance();
    switch (state) {
    case E_AdCallBackState::CallShow:
        sounds.MuteAudio();
        unmuteTimer_.Cancel();
        unmuteTimer_ = engine::After(kMaxAdSeconds, engine::Clock::Real, [&sounds] { sounds.RevertAudio(); });
        break;
    case E_AdCallBackState::Rewarded:
        if (auto onRewarded = std::exchange(onRewarded_, nullptr)) onRewarded();
        break;
    case E_AdCallBackState::LoadFailed:
    case E_AdCallBackState::Completed:
    case E_AdCallBackState::Close:
        unmuteTimer_.Cancel();
        sounds.RevertAudio();
        lockedUntil_ = Time::realTime + 1;
        RefreshAllAds();
        OnCloseAds.Raise();
        break;
    default: break;
    }
}

} // namespace game
