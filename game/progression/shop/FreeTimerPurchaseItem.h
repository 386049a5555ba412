// An item that the player gets for watching a video, whatever price its row has. An A/B test of ads may
// increase the amount. Never brings the double amount of a first purchase.
#pragma once

#include "game/progression/shop/PurchaseItem.h"

namespace game {

enum class RewardAdsType : int32_t;

class FreeTimerPurchaseItem : public PurchaseItem {
  public:
    using PurchaseItem::PurchaseItem;
    // Shows a video, then grants the item. If no video can play, tells the player and grants nothing.
    void BuyFree(Done done);
    // The same, but grants the item even if no video can play.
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
