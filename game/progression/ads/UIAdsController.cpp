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

constexpr double kDay = 86400;
constexpr float kLongestAd = 30; // seconds

using enum RewardAdsType;
constexpr int kEndless = AdsItem::kEndless;
constexpr AdsItem::Rules kSlots[] = {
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
constexpr size_t kOfTheHunt = 5;

void Tell(const char* key) {
    BlackFlyTipSpawner::Show(Words(key));
}

void Report() {
    PayStatistics::UpdateADSCount();
    Reports::AnalyticsEvent("RewardVideo_show", E_AnalyticsType::Firebase);
    Reports::AnalyticsLookAds();
    Reports::UserAddSet("cum_ad_times", 1);
    const std::string now = TimeUtil::GetServerTimeNow().ToString();
    Reports::UserSetOnce("first_ad_time", now);
    Reports::UserSet("last_ad_time", now);
}

} // namespace

// ---- The day ----

UIAdsController::UIAdsController() {
    for (const AdsItem::Rules& slot : kSlots) dic.try_emplace(slot.type, slot);
}

void UIAdsController::Init() {
    const Clock* day = Clock::Get(ConstKey::SwitchDay);
    // If more than a day is left, the device's clock was wrong when the countdown began.
    if (!day || day->IsTimeOut() || day->GetCDTime() > kDay) BeginDay();
    Clock::Get(ConstKey::SwitchDay)->OnClockEnd.Add(this, &UIAdsController::BeginDay);
}

void UIAdsController::BeginDay() {
    const DateTime now = TimerMgr::Instance().GetNow();
    Clock::AddOrUpdate(ConstKey::SwitchDay, now, static_cast<int64_t>(now.Date().AddDays(1) - now) + 1);
    // The slots of other play modes are only reset if they have shown ads. Otherwise, they would store
    // needless zeros.
    for (size_t i = 0; i < std::size(kSlots); ++i)
        if (AdsItem& slot = dic.at(kSlots[i].type); i < kOfTheHunt || slot.currentPlayTime()) slot.Reset();
}

// ---- Videos ----

AdsItem& UIAdsController::GetAdsItem(RewardAdsType slot) {
    return dic.at(slot);
}

void UIAdsController::RefreshAllAds() {
    for (auto& [type, slot] : dic) slot.Refresh();
}

bool UIAdsController::CanPlay(AdsType kind) const {
    AdSDK& phone = SDKManager::Instance().MyAdSDK;
    if (kind == AdsType::Reward) return phone.IsReady(E_AdType::RewardVideoAd);
    return !Player::player->UnAdVertising && phone.IsReady(E_AdType::InterstitialAd);
}

bool UIAdsController::CanPlay(RewardAdsType type) const {
    if (Time::realTime < lockedUntil_) {
        GameDebug::Log("广告AdsLimit");
        return false;
    }
    const AdsItem& slot = dic.at(type);
    const bool isReady = CanPlay(slot.adsType);
    GameDebug::Log("广告sdk", isReady);
    return slot.CanPlay() && isReady;
}

void UIAdsController::Offer(RewardAdsType slot, const std::string& placement,
                            std::function<void()> rewarded) {
    const AdsItem& item = dic.at(slot);
    if (!CanPlay(item.adsType))
        BlackFlyTipSpawner::Show("No Ads Now");
    else if (item.IsUsedUp())
        Tell("hunt_133");
    if (!CanPlay(slot)) return;
    for (const char* step : {"RewardVideo_request", "RewardVideo_fill"})
        Reports::AnalyticsEvent(step, E_AnalyticsType::Firebase);
    ShowAds(slot, placement, std::move(rewarded));
}

void UIAdsController::ShowAds(RewardAdsType type, const std::string& placement,
                              std::function<void()> rewarded) {
    AdsItem& slot = dic.at(type);
    if (!CanPlay(slot.adsType)) {
        Tell("hunt_133");
        slot.Refresh();
        OnCloseAds.Raise();
        return;
    }
    slot.AddPlayTime();
    ShowAdsNotSave(type, placement, std::move(rewarded));
}

void UIAdsController::ShowAdsNotSave(RewardAdsType slot, const std::string& placement,
                                     std::function<void()> rewarded) {
    Report();
    const bool isVideo = dic.at(slot).adsType == AdsType::Reward;
    rewarded_ = isVideo ? std::move(rewarded) : nullptr; // interstitial ads have no reward
    AdSDK& phone = SDKManager::Instance().MyAdSDK;
    (phone.*(isVideo ? &AdSDK::ShowRewardVideoAd : &AdSDK::ShowInterstitialAd))(
        placement, [this](E_AdCallBackState state) { OnState(state); },
        [](double revenue) { Reports::UserSet("cum_ad_revenue", revenue); });
}

void UIAdsController::OnState(E_AdCallBackState state) {
    GameDebug::Log("广告得状态", state);
    AudioController& sounds = AudioController::Instance();
    switch (state) {
    case E_AdCallBackState::CallShow:
        sounds.MuteAudio();
        unmuteTimer_.Cancel();
        unmuteTimer_ = engine::After(kLongestAd, engine::Clock::Real, [&sounds] { sounds.RevertAudio(); });
        break;
    case E_AdCallBackState::Rewarded:
        if (auto reward = std::exchange(rewarded_, nullptr)) reward();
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
