// A horizontal list that creates only the visible items. Call `UpdateCurrentShow` after `ShowData`, and
// whenever the list was scrolled.
#pragma once

#include <memory>
#include <vector>

#include "engine/ui/RectTransform.h"
#include "game/ui/widgets/GameObjectPool.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class IScrollItem : public Component {
  public:
    virtual void Refresh(int index, const WinArg& item) = 0;
    REFLECT(IScrollItem, Component)
};

class ScrollContent : public Component {
  public:
    Ref<IScrollItem> ItemPrefab;
    Ref<RectTransform> ItemContent;
    int ShownCount = 7; // plus one that is scrolling into view
    float ItemWidth = 0;

    void OnCreated() override;
    void ShowData(std::vector<WinArg> items);
    virtual void SetContent();         // makes room for all items
    void UpdateCurrentShow(int index); // shows the items from `index` on
    void SpawnItems(int firstIndex, int lastIndex);
    Ref<SceneObject> SpawnItem(int index);
    void SetItemPos(RectTransform& item, int index) const;
    void RemoveItem(Ref<SceneObject> item) { pool->Remove(item); }
    void ClearItems() { pool->RemoveAll(); }
    void RefAllInfo(); // refreshes the visible items
    REFLECT(ScrollContent, Component, ItemPrefab, ItemContent, ShownCount, ItemWidth)

  private:
    int LastIndex() const { return static_cast<int>(currentDataList.size()) - 1; }
    std::vector<WinArg> currentDataList;  // one for each item of the list
    std::unique_ptr<GameObjectPool> pool; // creates and reuses the items' objects
};

} // namespace game
