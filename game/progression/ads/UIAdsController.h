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
    bool CanPlay(RewardAdsType adSlotType) const; // the slot's rules allow it, and an ad is loaded
    // Returns whether an ad is loaded. False for ads without a reward if the player has paid to remove them.
    bool CanPlay(AdsType adsType) const;
    // Shows an ad without checking the slot's rules, or tells the player that there is none. Calls
    // `onRewarded` once the player has earned the reward. The second function neither checks that an ad is
    // loaded nor counts the ad.
    void ShowAds(RewardAdsType adSlotType, const std::string& placement, std::function<void()> onRewarded);
    void ShowAdsNotSave(RewardAdsType adSlotType, const std::string& placement,
                        std::function<void()> onRewarded);
    // Shows an ad if the slot's rules allow it. Tells the player if there is none, or if the slot has
    // shown all its ads for today.
    void Offer(RewardAdsType adSlotType, const std::string& placement, std::function<void()> onRewarded);
    Event<> OnCloseAds; // also raised when no ad could be shown

    AdsItem& GetAdsItem(RewardAdsType adSlotType);
    void RefreshAllAds();

  private:
    void BeginDay();
    void OnAdState(E_AdCallBackState state);

    std::map<RewardAdsType, AdsItem> dic; // the slots by type
    std::function<void()> onRewarded_;    // callback of the ad that was shown last
    double lockedUntil_ = 0;              // no slot can show an ad before this `Time::realTime`
    Cancellable unmuteTimer_;             // restores the sound if the phone doesn't report the end of a video
};

} // namespace game
