// A card that sells an item (`PurchaseItem`). Popups that ask for confirmation or show the item's contents
// get the card as an argument, and call its `Buy`.
//
// Cards grant nothing themselves. The shop's systems do, and the card shows the result.
#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/progression/shop/PurchaseItem.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewPartBase.h"

namespace game {

class GoodsItemBase : public UIViewPartBase {
  public:
    MaybeRef<Text> titleText, countText; // packs and chests don't have all of these
    MaybeRef<Image> image;
    MaybeRef<UIBtnBase> buyButton, diamondBtn, freeBtn, videoBtn; // one is shown, depending on how to pay
    MaybeRef<SceneObject> timeBtn;                                // shown instead during a cool-down
    MaybeRef<Text> priceText, diamondBtnText, timeBtnText;
    MaybeRef<SceneObject> Tip; // mark of a free offer
    int slot = 0;              // index of the offer's cool-down

    using UIViewPartBase::Refresh;
    virtual void Refresh(PurchaseItem& item);
    virtual void Buy();                        // buys the item that is shown
    void Buy(PurchaseItem& item);              // works even if the card shows another item by now
    virtual void OnClickBuyButton() { Buy(); } // some cards ask for confirmation first
    // For cards that are tied to a `Clock`: show the remaining time in place of the price.
    void OnClockRunning(double seconds);
    void OnClockEnd() {}

    REFLECT(GoodsItemBase, UIViewPartBase, titleText, countText, image, buyButton, diamondBtn, freeBtn,
            videoBtn, timeBtn, priceText, diamondBtnText, timeBtnText, Tip, OnClickBuyButton)

  protected:
    // `videoSlot`: the kind of video that pays for an offer. `videoPlacement`: its name in reports.
    // `returnPlace`: where the player returns to when a bought chest has been opened.
    struct PurchaseContext {
        RewardAdsType videoSlot{};
        std::string videoPlacement, returnPlace;
    };
    explicit GoodsItemBase(PurchaseContext context) : purchaseContext_(std::move(context)) {}

    HunterShopGetWayType Payment() const {
        return static_cast<HunterShopGetWayType>(m_purchaseItem->m_data->Stype);
    }
    virtual void ShowOffer(bool isAvailable); // `isAvailable`: no cool-down is running
    virtual void onBuySuccess(PurchaseItem& item, const PurchaseItem::Rewards& rewards) = 0;
    // Reports to analytics that the player has received money.
    static void ReportMoney(int64_t amount, const char* currencyName, const char* reason);

    PurchaseItem* m_purchaseItem = nullptr;

  private:
    void UpdateOffer();
    static void ReportPurchase(const PurchaseItem& item, const PurchaseItem::Rewards& rewards);

    const PurchaseContext purchaseContext_;
    Deadline coolDownEnd_;
};

} // namespace game
