// A good that the player gets for watching a video, whatever price its row has. An experiment with ads may
// increase the amount. The first purchase isn't doubled.
#pragma once

#include "game/progression/shop/PurchaseItem.h"

namespace game {

enum class RewardAdsType : int32_t;

class FreeTimerPurchaseItem : public PurchaseItem {
  public:
    using PurchaseItem::PurchaseItem;
    void BuyFree(Done done); // for the shop
    // For other places; grants it without a video if none can play.
    void BuyFree(RewardAdsType video, Done done);
    Rewards Grant(float times = 1) override;

    // ---- Not used by the shop ----
    void HuntBuyFree(std::function<void()> watched); // shows the video only
    std::unique_ptr<PurchaseItem> Clone() const override { return CloneSelf(); }
    std::unique_ptr<FreeTimerPurchaseItem> CloneSelf() const;
    std::string GetClockId() const { return "FreeTimerPurchase" + std::to_string(m_data->ID); }
    void OnClockEnd();
    void SetClock() {}

  private:
    void Claim(const Done& done);
};

} // namespace game
