// Shows videos with a reward, and other ads. One call does everything, including the messages to the player:
//
//     UIAdsController::Instance().Offer(RewardAdsType::HunterShopGetChest, "free_chest",
//                                       [this] { Claim(); });
#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/frame/Timers.h"
#include "game/core/Singleton.h"
#include "game/online/phone/SdkRecords.h"
#include "game/progression/ads/AdsItem.h"

namespace game {

class UIAdsController : public Singleton<UIAdsController> {
  public:
    UIAdsController();
    void Init();
    bool CanPlay(RewardAdsType slot) const; // the slot's rules allow it, and an ad is loaded
    bool CanPlay(AdsType kind) const;       // an ad is loaded, and the player hasn't paid to remove ads
    // Shows an ad without checking the slot's rules, or tells the player that there is none. Calls `rewarded`
    // once the player has earned the reward. The second function doesn't count the play.
    void ShowAds(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    void ShowAdsNotSave(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    // Checks the rules, then shows an ad, or tells the player why there is none.
    void Offer(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    Event<> OnCloseAds; // also raised when no ad could be shown

    AdsItem& GetAdsItem(RewardAdsType slot);
    void RefreshAllAds();

  private:
    void BeginDay();
    void OnState(E_AdCallBackState state);

    std::map<RewardAdsType, AdsItem> dic;
    std::function<void()> rewarded_; // callback of the ad that was shown last
    double lockedUntil_ = 0;         // in seconds, as `Time::realTime`
    Cancellable unmuteTimer_;        // restores the sound if the phone doesn't report the end of a video
};

} // namespace game
