// A card that sells something. Popups that ask once more, or show what is inside, get the good and the card,
// as `PurchaseItem*` and `Ref<GoodsItemBase>`, and call `Buy`.
//
// Cards grant nothing themselves: the shop's systems do, and the card tells what came.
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
    MaybeRef<Text> titleText, countText; // packages and chests lack some
    MaybeRef<Image> image;
    MaybeRef<UIBtnBase> buyButton, diamondBtn, freeBtn, videoBtn; // one is shown, by how the good is had,
    MaybeRef<SceneObject> timeBtn;                                // or that it comes back
    MaybeRef<Text> priceText, diamondBtnText, timeBtnText;
    MaybeRef<SceneObject> Tip; // it costs nothing
    int slot = 0;              // of its cool-down

    using UIViewPartBase::Refresh;
    virtual void Refresh(PurchaseItem& good);
    virtual void Buy();                        // by the way in which this good is had
    void Buy(PurchaseItem& good);              // also when the card has got another one meanwhile
    virtual void OnClickBuyButton() { Buy(); } // some ask once more
    // For who ties a card to a `Clock`: its price tells the time left.
    void OnClockRunning(double seconds);
    void OnClockEnd() {}

    REFLECT(GoodsItemBase, UIViewPartBase, titleText, countText, image, buyButton, diamondBtn, freeBtn,
            videoBtn, timeBtn, priceText, diamondBtnText, timeBtnText, Tip, OnClickBuyButton)

  protected:
    // The video that pays for it, under which name, and where it was bought, for reports and the way back.
    struct Ways {
        RewardAdsType video{};
        std::string videoPlace, place;
    };
    explicit GoodsItemBase(Ways ways) : ways_(std::move(ways)) {}

    HunterShopGetWayType Way() const {
        return static_cast<HunterShopGetWayType>(m_purchaseItem->m_data->Stype);
    }
    virtual void ShowOffer(bool isBack); // `isBack`: it can be had now
    virtual void onBuySuccess(PurchaseItem& good, const PurchaseItem::Rewards& rewards) = 0;
    static void Report(int64_t change, const char* type, const char* reason); // of the player's money

    PurchaseItem* m_purchaseItem = nullptr;

  private:
    void CheckOffer();
    static void TellRecommended(const PurchaseItem& good, const PurchaseItem::Rewards& rewards);

    const Ways ways_;
    Deadline comesBack_;
};

} // namespace game
