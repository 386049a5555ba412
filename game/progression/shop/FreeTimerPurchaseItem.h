// A good that is had for watching a video, whatever else its row asks. An experiment with ads may make it
// bring more; the first purchase's double isn't for it.
#pragma once

#include "game/progression/shop/PurchaseItem.h"

namespace game {

enum class RewardAdsType : int32_t;

class FreeTimerPurchaseItem : public PurchaseItem {
  public:
    using PurchaseItem::PurchaseItem;
    void BuyFree(Done done);                      // in the shop
    void BuyFree(RewardAdsType video, Done done); // elsewhere; without a video when none can play
    Rewards Grant(float times = 1) override;

    // ---- Nothing in the shop asks for these ----
    void HuntBuyFree(std::function<void()> watched); // the video only
    std::unique_ptr<PurchaseItem> Clone() const override { return CloneSelf(); }
    std::unique_ptr<FreeTimerPurchaseItem> CloneSelf() const;
    std::string GetClockId() const { return "FreeTimerPurchase" + std::to_string(m_data->ID); }
    void OnClockEnd();
    void SetClock() {}

  private:
    void Claim(const Done& done);
};

} // namespace game
