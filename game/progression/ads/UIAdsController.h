// Videos that are watched for a reward. One call does all, whatever comes of it:
//
//     UIAdsController::Instance().Offer(RewardAdsType::HunterShopGetChest, "free_chest",
//                                       [this] { Claim(); });
#pragma once

#include <functional>
#include <string>

#include "engine/base/Event.h"
#include "engine/frame/Timers.h"
#include "game/core/Singleton.h"
#include "game/online/phone/SdkRecords.h"

namespace game {

REFLECT_ENUM(RewardAdsType, Shop = 7, HunterMoneyDeficit = 27, HunterReduceChestTime, HunterShopGetChest,
             HunterShopGetDiamonds) // and those of older play modes

class UIAdsController : public Singleton<UIAdsController> {
  public:
    void Init();
    bool CanPlay(RewardAdsType slot) const; // by the day's limit, the pause between two, and the phone
    // Counts it, whatever the limits say, and tells when the phone has none. `rewarded` is called once.
    void ShowAds(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    // Both, and "No Ads Now" when the phone has none.
    void Offer(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    engine::Event<> OnCloseAds; // also when none could be shown

  private:
    void BeginDay();
    void OnState(E_AdCallBackState state);

    std::function<void()> rewarded_; // for the last one that was shown
    double lockedUntil_ = 0;         // in the run's seconds
    engine::Cancellable loudAgain_;  // should the phone never tell that a video is over
};

} // namespace game
