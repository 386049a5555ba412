// A card that sells something. Popups that ask once more, or show what is inside, get the good and the card,
// as `PurchaseItem*` and `Ref<GoodsItemBase>`, and call `Buy`.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/progression/shop/PurchaseItem.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewPartBase.h"

namespace game {

class GoodsItemBase : public UIViewPartBase {
  public:
    MaybeRef<Text> titleText, countText, priceText, timeBtnText; // packages and chests lack some
    MaybeRef<Image> image;
    MaybeRef<UIBtnBase> freeBtn, videoBtn, buyButton; // one of them is shown, by how the good is had,
    MaybeRef<SceneObject> timeBtn;                    // or that it comes back
    MaybeRef<SceneObject> Tip;                        // it costs nothing
    int slot = 0;                                     // of its cool-down

    using UIViewPartBase::Refresh;
    virtual void Refresh(PurchaseItem& good);
    virtual void Buy(); // by the way in which this good is had

    REFLECT(GoodsItemBase, UIViewPartBase, titleText, countText, priceText, timeBtnText, image, freeBtn,
            videoBtn, buyButton, timeBtn, Tip, slot)

  protected:
    PurchaseItem* m_purchaseItem = nullptr;
};

} // namespace game
