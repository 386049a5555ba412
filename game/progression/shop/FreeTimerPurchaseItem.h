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
    void BuyFree(Done onReceived);
    // The same, but grants the item even if no video can play.
    void BuyFree(RewardAdsType adSlotType, Done onReceived);
    Rewards Grant(float multiplier = 1) override;

    // ---- Not used by the shop ----
    void HuntBuyFree(std::function<void()> onWatched); // shows the video only
    std::unique_ptr<PurchaseItem> Clone() const override { return CloneSelf(); }
    std::unique_ptr<FreeTimerPurchaseItem> CloneSelf() const;
    std::string GetClockId() const { return "FreeTimerPurchase" + std::to_string(m_data->ID); }
    void OnClockEnd();
    void SetClock() {}

  private:
    void ClaimItem(const Done& onReceived);
};

} // namespace game
