// Videos that are watched for a reward, and adverts. One call does all, whatever comes of it:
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
    bool CanPlay(RewardAdsType slot) const; // by the slot's own rules, and the phone has one
    bool CanPlay(AdsType kind) const;       // the phone has one, and adverts weren't bought away
    // Counts it, whatever the limits say, and tells when the phone has none. `rewarded` is called once.
    void ShowAds(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    void ShowAdsNotSave(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    // Asks, then shows, and "No Ads Now" when the phone has none.
    void Offer(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    engine::Event<> OnCloseAds; // also when none could be shown

    AdsItem& GetAdsItem(RewardAdsType slot);
    void RefreshAllAds();

  private:
    void BeginDay();
    void OnState(E_AdCallBackState state);

    std::map<RewardAdsType, AdsItem> dic;
    std::function<void()> rewarded_; // for the last one that was shown
    double lockedUntil_ = 0;         // in the run's seconds
    engine::Cancellable loudAgain_;  // should the phone never tell that a video is over
};

} // namespace game
