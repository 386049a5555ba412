// The content of one tab of the shop: goods of one kind.
#pragma once

#include "game/screens/shop/GoodsItemBase.h"
#include "game/ui/widgets/ListRows.h"

namespace game {

class GfitSubContentBase : public Component {
  public:
    virtual void Refresh() = 0;
    REFLECT(GfitSubContentBase, Component)
};

// A content that creates a card for each of its goods.
class ListedContent : public GfitSubContentBase {
  public:
    Ref<GoodsItemBase> itemPrefab;
    Ref<SceneObject> itemContent;
    REFLECT(ListedContent, GfitSubContentBase, itemPrefab, itemContent)

  protected:
    void Show(const std::vector<PurchaseItem*>& goods) {
        for (size_t i = 0; i < goods.size(); ++i) cards.At(i).Refresh(*goods[i]);
        cards.HideFrom(goods.size());
    }
    ListRows<GoodsItemBase> cards{itemPrefab, itemContent};
};

} // namespace game
