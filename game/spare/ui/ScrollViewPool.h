// A grid in a scroll area. Reuses cells that scroll out of view, so a few cells can show any number of items.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/ui/controls/ScrollArea.h"
#include "game/ui/widgets/GameObjectPool.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

// A cell. `Refresh` gets the cell's item as the first argument.
class ScrollViewPool_Item : public Component {
  public:
    virtual void Refresh(const WinArgs&) {}
    REFLECT(ScrollViewPool_Item, Component)
};

struct ScrollViewPool_Info {};

class ScrollViewPool : public Component {
  public:
    int horizontalCellNum = 1; // cells per row
    float cellHeight = 100, cellWidth = 100;
    // `cellHorizontalSpace` is the space between rows, `cellSpace` the space between the cells of a row.
    float cellHorizontalSpace = 0, cellSpace = 0;
    int right = 0, down = 0; // offset of the first cell from the content's upper left corner
    Ref<RectTransform> content;
    Ref<ScrollViewPool_Item> cell;

    void OnCreated() override;
    template <class List>
    void Refresh(const List& newItems) {
        std::vector<WinArg> itemArguments;
        for (const auto& item : newItems) itemArguments.emplace_back(item);
        LoadItems(std::move(itemArguments));
    }

    REFLECT(ScrollViewPool, Component, horizontalCellNum, cellHeight, cellWidth, cellHorizontalSpace,
            cellSpace, right, down, content, cell)

  private:
    using Row = std::vector<Ref<ScrollViewPool_Item>>;
    void LoadItems(std::vector<WinArg> newItems);
    void RefreshItems(); // shows the rows at the current scroll position
    void FillRow(const Row& row, int rowIndex);
    void SetCellPos(int itemIndex, ScrollViewPool_Item& itemCell) const;
    int RowCount() const;

    std::vector<WinArg> items;            // all items, also those out of view
    std::unique_ptr<GameObjectPool> pool; // creates and reuses the cells
    std::deque<Row> horizontalList;       // rows of cells, from top to bottom
    float horizontalHight = 0;            // distance from row to row
    int firstRow_ = 0;                    // index of the topmost visible row, among the rows of all items
};

} // namespace game
