// Base of the windows that offer a reward for watching a video.
#pragma once

#include <optional>
#include <string>

#include "game/data/config/ShopTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/ui/windows/UIController.h"

namespace game {

// What `PlayAdsRewardWindowUI` offers.
struct VideoReward {
    PurchaseType currency{}; // Gold, Diamond or PVPGold
    bool isForDuels = false;
    int count = 0;                    // not used
    std::optional<int> milepost = {}; // ID of the milestone in duels that has this reward, if any
};

class VideoOffer : public UIViewBase {
  public:
    virtual void Watch() = 0;                       // shows the video, then grants the reward
    void OnPhysicalBack() override { CloseSelf(); } // the back key
    REFLECT(VideoOffer, UIViewBase, Watch)

  protected:
    static void ReportClick(const std::string& placement) {
        AnalyticsSDKManager::AnalyticsEvent("ad_button_click", E_AnalyticsType::QarnData,
                                            {{"ad_type", "rewarded_video"}, {"ad_id", placement}});
    }
};

} // namespace game
