// The card of a pack in the shop.
#pragma once

#include "engine/ui/CanvasGroup.h"
#include "game/screens/parts/PackageView.h"
#include "game/screens/shop/GoodsItemBase.h"

namespace game {

class GiftGoodsItem : public GoodsItemBase {
  public:
    GiftGoodsItem() : GoodsItemBase({.returnPlace = "GiftBagUI_GigBag"}) {}

    Ref<PackageView> Package;

    void Click(); // scrolls this card to the front
    using GoodsItemBase::Refresh;
    void Refresh(PurchaseItem& item) override;
    REFLECT(GiftGoodsItem, GoodsItemBase, Package, Click)

  protected:
    void onBuySuccess(PurchaseItem& item, const PurchaseItem::Rewards& rewards) override;
};

} // namespace game
