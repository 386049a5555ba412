// The content of one tab of the shop: items of one kind.
#pragma once

#include "game/screens/shop/GoodsItemBase.h"
#include "game/ui/widgets/ListRows.h"

namespace game {

class GfitSubContentBase : public Component {
  public:
    virtual void Refresh() = 0;
    REFLECT(GfitSubContentBase, Component)
};

// A content that creates a card for each of its items.
class ListedContent : public GfitSubContentBase {
  public:
    Ref<GoodsItemBase> itemPrefab;
    Ref<SceneObject> itemContent;
    REFLECT(ListedContent, GfitSubContentBase, itemPrefab, itemContent)

  protected:
    void ShowItems(const std::vector<PurchaseItem*>& items) {
        for (size_t i = 0; i < items.size(); ++i) cards.At(i).Refresh(*items[i]);
        cards.HideFrom(items.size());
    }
    ListRows<GoodsItemBase> cards{itemPrefab, itemContent};
};

} // namespace game
