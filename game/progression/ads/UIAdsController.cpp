#include "game/progression/ads/UIAdsController.h"

#include "game/core/StillToCome.h"

namespace game {

void UIAdsController::Init() {} // nothing to show yet

bool UIAdsController::CanPlay(RewardAdsType) const { return StillToCome(), false; }
void UIAdsController::ShowAds(RewardAdsType, const std::string&, std::function<void()>) { StillToCome(); }
void UIAdsController::Offer(RewardAdsType, const std::string&, std::function<void()>) { StillToCome(); }

} // namespace game
