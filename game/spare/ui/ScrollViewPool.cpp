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

int ScrollViewPool::Rows() const {
    return (static_cast<int>(items.size()) + horizontalCellNum - 1) / horizontalCellNum;
}

void ScrollViewPool::Load(std::vector<WinArg> things) {
    content->SetAnchoredY(0);
    pool->RemoveAll();
    horizontalList.clear();
    items = std::move(things);
    first_ = 0;
    const int visible = static_cast<int>(std::floor(RectOf(object)->Height() / horizontalHight)) + 2;
    content->SetHeight(horizontalHight * static_cast<float>(Rows()) + static_cast<float>(down));
    for (int row = 0; row < std::min(visible, Rows()); ++row) {
        Row cells;
        for (int i = 0; i < horizontalCellNum; ++i)
            cells.push_back(pool->Spawn()->Get<ScrollViewPool_Item>());
        Fill(cells, row);
        horizontalList.push_back(std::move(cells));
    }
    RefreshItems();
}

// Hides the cells after the last item, because they would still show old ones.
void ScrollViewPool::Fill(const Row& row, int index) {
    for (int i = 0; i < horizontalCellNum; ++i) {
        const int at = index * horizontalCellNum + i;
        ScrollViewPool_Item& place = *row[static_cast<size_t>(i)];
        const bool isThere = at < static_cast<int>(items.size());
        place.object->SetActive(isThere);
        if (!isThere) continue;
        SetCellPos(at, place);
        place.Refresh({items[static_cast<size_t>(at)]});
    }
}

void ScrollViewPool::SetCellPos(int index, ScrollViewPool_Item& place) const {
    const auto column = static_cast<float>(index % horizontalCellNum);
    const auto row = static_cast<float>(index / horizontalCellNum);
    place.transform->SetLocalPosition(
        {cellWidth / 2 + (cellWidth + cellSpace) * column + static_cast<float>(right),
         -(cellHeight / 2 + horizontalHight * row + static_cast<float>(down)), 0});
}

void ScrollViewPool::RefreshItems() {
    const int shown = static_cast<int>(horizontalList.size());
    const float above = content->AnchoredPosition().y - static_cast<float>(down);
    const int first =
        std::clamp(static_cast<int>(std::floor(above / horizontalHight)), 0, std::max(Rows() - shown, 0));
    for (; first_ < first; ++first_) { // moves the first row below the last
        std::rotate(horizontalList.begin(), horizontalList.begin() + 1, horizontalList.end());
        Fill(horizontalList.back(), first_ + shown);
    }
    for (; first_ > first; --first_) {
        std::rotate(horizontalList.begin(), horizontalList.end() - 1, horizontalList.end());
        Fill(horizontalList.front(), first_ - 1);
    }
}

} // namespace game
