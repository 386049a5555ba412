#include "engine/ui/layout/GridGroup.h"

#include <algorithm>
#include <cmath>

namespace engine {

REGISTER_COMPONENT(GridGroup)

void GridGroup::CountColumnsAndRows(int itemCount, int& columnCount, int& rowCount) const {
    if (columns > 0) {
        columnCount = columns;
    } else if (rows > 0) {
        columnCount = (itemCount + rows - 1) / rows;
    } else {
        float availableWidth = RectOf(object)->Width() - PaddingSum(0) + spacing.x;
        columnCount =
            static_cast<int>(std::floor(availableWidth / std::max(cellSize.x + spacing.x, 1.0f) + 0.001f));
    }
    columnCount = std::max(columnCount, 1);
    rowCount = (itemCount + columnCount - 1) / columnCount;
}

LayoutSizes GridGroup::Sizes(int axis) {
    int columnCount = 0, rowCount = 0;
    CountColumnsAndRows(static_cast<int>(Items().size()), columnCount, rowCount);
    int cellsAlongAxis = axis == 0 ? columnCount : rowCount;
    float length = static_cast<float>(cellsAlongAxis) * (cellSize[axis] + spacing[axis]) -
                   (cellsAlongAxis > 0 ? spacing[axis] : 0);
    return {length + PaddingSum(axis), length + PaddingSum(axis), -1};
}

void GridGroup::Arrange(int axis) {
    std::vector<RectTransform*> items = Items();
    int columnCount = 0, rowCount = 0;
    CountColumnsAndRows(static_cast<int>(items.size()), columnCount, rowCount);
    int cellsAlongAxis = std::min(axis == 0 ? columnCount : rowCount, static_cast<int>(items.size()));
    float usedLength = static_cast<float>(cellsAlongAxis) * (cellSize[axis] + spacing[axis]) - spacing[axis];
    float firstCellStart =
        StartPadding(axis) +
        (RectOf(object)->Size()[axis] - PaddingSum(axis) - usedLength) * AlignmentFraction(axis);
    for (size_t i = 0; i < items.size(); ++i) {
        int itemIndex = static_cast<int>(i);
        int indexAlongAxis = columnFirst ? (axis == 0 ? itemIndex / rowCount : itemIndex % rowCount)
                                         : (axis == 0 ? itemIndex % columnCount : itemIndex / columnCount);
        PlaceItem(*items[i], axis,
                  firstCellStart + static_cast<float>(indexAlongAxis) * (cellSize[axis] + spacing[axis]),
                  cellSize[axis]);
    }
}

void GridGroup::AddTo(ChangeHash& hash) const {
    LayoutGroup::AddTo(hash);
    hash.Add(cellSize);
    hash.Add(spacing);
    hash.Add(static_cast<uint64_t>(columns * 1000 + rows * 2 + columnFirst));
}

} // namespace engine
