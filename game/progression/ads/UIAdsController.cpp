#include "game/progression/ads/UIAdsController.h"

#include <algorithm>
#include <limits>

#include "engine/frame/Time.h"
#include "engine/services/Preferences.h"
#include "game/core/ConstKey.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/online/phone/SDKManager.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/presentation/sound/AudioController.h"
#include "game/time/Clock.h"
#include "game/time/TimeUtil.h"
#include "game/time/TimerMgr.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"

namespace game {

namespace {

using Reports = AnalyticsSDKManager;

constexpr double kDay = 86400;
constexpr int kPause = 3;        // seconds between two of a slot
constexpr float kLongestAd = 30; // seconds

struct Slot {
    RewardAdsType type;
    int aDay;
};
constexpr Slot kSlots[] = {{RewardAdsType::Shop, std::numeric_limits<int>::max()},
                           {RewardAdsType::HunterMoneyDeficit, 40},
                           {RewardAdsType::HunterReduceChestTime, 40},
                           {RewardAdsType::HunterShopGetChest, 40},
                           {RewardAdsType::HunterShopGetDiamonds, 40}};

// Count and clock bear the slot's name.
int Played(RewardAdsType slot) {
    return engine::Preferences().Int(ToText(slot));
}
bool IsSpent(RewardAdsType slot) {
    return Played(slot) >= std::ranges::find(kSlots, slot, &Slot::type)->aDay;
}

bool IsReady() {
    return SDKManager::Instance().MyAdSDK.IsReady(E_AdType::RewardVideoAd);
}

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

void UIAdsController::Init() {
    const Clock* day = Clock::Get(ConstKey::SwitchDay);
    // More than a day was set by a clock that was wrong.
    if (!day || day->IsTimeOut() || day->GetCDTime() > kDay) BeginDay();
    Clock::Get(ConstKey::SwitchDay)->OnClockEnd.Add(this, &UIAdsController::BeginDay);
}

void UIAdsController::BeginDay() {
    const DateTime now = TimerMgr::Instance().GetNow();
    Clock::AddOrUpdate(ConstKey::SwitchDay, now, static_cast<int64_t>(now.Date().AddDays(1) - now) + 1);
    for (const Slot& slot : kSlots) {
        engine::Preferences().SetInt(ToText(slot.type), 0);
        if (Clock* pause = Clock::Get(ToText(slot.type))) pause->Reset();
    }
}

// ---- Videos ----

bool UIAdsController::CanPlay(RewardAdsType slot) const {
    const Clock* pause = Clock::Get(ToText(slot));
    const bool isPausing = engine::Time::realTime < lockedUntil_ || (pause && !pause->IsTimeOut());
    return !isPausing && !IsSpent(slot) && IsReady();
}

void UIAdsController::Offer(RewardAdsType slot, const std::string& placement,
                            std::function<void()> rewarded) {
    if (!IsReady())
        BlackFlyTipSpawner::Show("No Ads Now");
    else if (IsSpent(slot))
        Tell("hunt_133");
    if (!CanPlay(slot)) return;
    for (const char* step : {"RewardVideo_request", "RewardVideo_fill"})
        Reports::AnalyticsEvent(step, E_AnalyticsType::Firebase);
    ShowAds(slot, placement, std::move(rewarded));
}

void UIAdsController::ShowAds(RewardAdsType slot, const std::string& placement,
                              std::function<void()> rewarded) {
    if (!IsReady()) {
        Tell("hunt_133");
        OnCloseAds.Raise();
        return;
    }
    engine::Preferences().SetInt(ToText(slot), Played(slot) + 1);
    if (!IsSpent(slot)) Clock::AddOrUpdate(ToText(slot), TimerMgr::Instance().GetNow(), kPause);
    Report();
    rewarded_ = std::move(rewarded);
    SDKManager::Instance().MyAdSDK.ShowRewardVideoAd(
        placement, [this](E_AdCallBackState state) { OnState(state); },
        [](double revenue) { Reports::UserSet("cum_ad_revenue", revenue); });
}

void UIAdsController::OnState(E_AdCallBackState state) {
    AudioController& sounds = AudioController::Instance();
    switch (state) {
    case E_AdCallBackState::CallShow:
        sounds.MuteAudio();
        loudAgain_.Cancel();
        loudAgain_ = engine::After(kLongestAd, engine::Clock::Real, [&sounds] { sounds.RevertAudio(); });
        break;
    case E_AdCallBackState::Rewarded:
        if (auto reward = std::exchange(rewarded_, nullptr)) reward();
        break;
    case E_AdCallBackState::LoadFailed:
    case E_AdCallBackState::Completed:
    case E_AdCallBackState::Close:
        loudAgain_.Cancel();
        sounds.RevertAudio();
        lockedUntil_ = engine::Time::realTime + 1;
        OnCloseAds.Raise();
        break;
    default: break;
    }
}

} // namespace game
