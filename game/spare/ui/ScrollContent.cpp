#include "game/spare/ui/ScrollContent.h"

#include <algorithm>

#include "game/core/Util.h"

namespace game {

REGISTER_COMPONENT(ScrollContent)

void ScrollContent::OnCreated() {
    pool = std::make_unique<GameObjectPool>(ItemPrefab->object, ItemContent->object);
}

void ScrollContent::ShowData(std::vector<WinArg> items) {
    ClearItems();
    currentDataList = std::move(items);
    SetContent();
}

void ScrollContent::SetContent() {
    ItemContent->SetWidth(ItemWidth * static_cast<float>(currentDataList.size()));
}

void ScrollContent::UpdateCurrentShow(int index) {
    ClearItems();
    SpawnItems(std::max(index, 0), std::min(index + ShownCount, LastIndex()));
}

void ScrollContent::SpawnItems(int firstIndex, int lastIndex) {
    for (int index = firstIndex; index <= lastIndex; ++index) SpawnItem(index);
}

Ref<SceneObject> ScrollContent::SpawnItem(int index) {
    Ref<SceneObject> item = pool->Spawn();
    item->name = std::to_string(index); // `RefAllInfo` reads the index from it
    item->Get<IScrollItem>()->Refresh(index, currentDataList.at(static_cast<size_t>(index)));
    SetItemPos(*item->Get<RectTransform>(), index);
    return item;
}

void ScrollContent::SetItemPos(RectTransform& item, int index) const {
    item.SetAnchoredPosition({ItemWidth * static_cast<float>(index), 0});
}

void ScrollContent::RefAllInfo() {
    for (const Ref<SceneObject>& item : pool->InUse())
        if (const int index = Util::ToInt(item->name); index <= LastIndex())
            item->Get<IScrollItem>()->Refresh(index, currentDataList[static_cast<size_t>(index)]);
}

} // namespace game
