// Videos that are watched for a reward. One call does all, whatever comes of it:
//
//     UIAdsController::Instance().Offer(RewardAdsType::HunterShopGetChest, "free_chest",
//                                       [this] { Claim(); });
#pragma once

#include <functional>
#include <string>

#include "engine/base/Event.h"
#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(RewardAdsType, Shop = 7, HunterMoneyDeficit = 27, HunterReduceChestTime, HunterShopGetChest,
             HunterShopGetDiamonds) // and those of older play modes

class UIAdsController : public Singleton<UIAdsController> {
  public:
    void Init();
    bool CanPlay(RewardAdsType slot) const; // by the day's limit, the pause between two, and the phone
    void ShowAds(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    // Both, and "No Ads Now" when the phone has none.
    void Offer(RewardAdsType slot, const std::string& placement, std::function<void()> rewarded);
    engine::Event<> OnCloseAds; // also when none could be shown
};

} // namespace game
