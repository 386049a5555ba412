#include "game/spare/ui/ScrollViewPool.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(ScrollViewPool_Item)
REGISTER_COMPONENT(ScrollViewPool)

void ScrollViewPool::OnCreated() {
    horizontalHight = cellHorizontalSpace + cellHeight;
    pool = std::make_unique<GameObjectPool>(cell->object, content->object);
    Get<ScrollArea>()->onChanged.Add([self = Ref<ScrollViewPool>(this)](Vector2) {
        if (self) self->RefreshItems();
    });
}

int ScrollViewPool::RowCount() const {
    return (static_cast<int>(items.size()) + horizontalCellNum - 1) / horizontalCellNum;
}

void ScrollViewPool::LoadItems(std::vector<WinArg> newItems) {
    content->SetAnchoredY(0);
    pool->RemoveAll();
    horizontalList.clear();
    items = std::move(newItems);
    firstRow_ = 0;
    const int visibleRowCount = static_cast<int>(std::floor(RectOf(object)->Height() / horizontalHight)) + 2;
    content->SetHeight(horizontalHight * static_cast<float>(RowCount()) + static_cast<float>(down));
    for (int row = 0; row < std::min(visibleRowCount, RowCount()); ++row) {
        Row cells;
        for (int i = 0; i < horizontalCellNum; ++i)
            cells.push_back(pool->Spawn()->Get<ScrollViewPool_Item>());
        FillRow(cells, row);
        horizontalList.push_back(std::move(cells));
    }
    RefreshItems();
}

// Hides the cells after the last item, because they would still show old ones.
void ScrollViewPool::FillRow(const Row& row, int rowIndex) {
    for (int i = 0; i < horizontalCellNum; ++i) {
        const int itemIndex = rowIndex * horizontalCellNum + i;
        ScrollViewPool_Item& itemCell = *row[static_cast<size_t>(i)];
        const bool hasItem = itemIndex < static_cast<int>(items.size());
        itemCell.object->SetActive(hasItem);
        if (!hasItem) continue;
        SetCellPos(itemIndex, itemCell);
        itemCell.Refresh({items[static_cast<size_t>(itemIndex)]});
    }
}

void ScrollViewPool::SetCellPos(int itemIndex, ScrollViewPool_Item& itemCell) const {
    const auto column = static_cast<float>(itemIndex % horizontalCellNum);
    const auto row = static_cast<float>(itemIndex / horizontalCellNum);
    itemCell.transform->SetLocalPosition(
        {cellWidth / 2 + (cellWidth + cellSpace) * column + static_cast<float>(right),
         -(cellHeight / 2 + horizontalHight * row + static_cast<float>(down)), 0});
}

void ScrollViewPool::RefreshItems() {
    const int shownRowCount = static_cast<int>(horizontalList.size());
    const float scrolledHeight = content->AnchoredPosition().y - static_cast<float>(down);
    const int newFirstRow = std::clamp(static_cast<int>(std::floor(scrolledHeight / horizontalHight)), 0,
                                       std::max(RowCount() - shownRowCount, 0));
    for (; firstRow_ < newFirstRow; ++firstRow_) { // moves the first row below the last
        std::rotate(horizontalList.begin(), horizontalList.begin() + 1, horizontalList.end());
        FillRow(horizontalList.back(), firstRow_ + shownRowCount);
    }
    for (; firstRow_ > newFirstRow; --firstRow_) {
        std::rotate(horizontalList.begin(), horizontalList.end() - 1, horizontalList.end());
        FillRow(horizontalList.front(), firstRow_ - 1);
    }
}

} // namespace game
