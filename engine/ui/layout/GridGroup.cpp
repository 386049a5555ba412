#include "engine/ui/layout/GridGroup.h"

#include <algorithm>
#include <cmath>

namespace engine {

REGISTER_COMPONENT(GridGroup)

void GridGroup::Counts(int items, int& across, int& down) const {
    if (columns > 0) {
        across = columns;
    } else if (rows > 0) {
        across = (items + rows - 1) / rows;
    } else {
        float room = RectOf(object)->Width() - Paddings(0) + spacing.x;
        across = static_cast<int>(std::floor(room / std::max(cellSize.x + spacing.x, 1.0f) + 0.001f));
    }
    across = std::max(across, 1);
    down = (items + across - 1) / across;
}

LayoutSizes GridGroup::Sizes(int axis) {
    int across = 0, down = 0;
    Counts(static_cast<int>(Items().size()), across, down);
    int count = axis == 0 ? across : down;
    float length =
        static_cast<float>(count) * (cellSize[axis] + spacing[axis]) - (count > 0 ? spacing[axis] : 0);
    return {length + Paddings(axis), length + Paddings(axis), -1};
}

void GridGroup::Arrange(int axis) {
    std::vector<RectTransform*> items = Items();
    int across = 0, down = 0;
    Counts(static_cast<int>(items.size()), across, down);
    int count = std::min(axis == 0 ? across : down, static_cast<int>(items.size()));
    float used = static_cast<float>(count) * (cellSize[axis] + spacing[axis]) - spacing[axis];
    float start = Before(axis) + (RectOf(object)->Size()[axis] - Paddings(axis) - used) * Share(axis);
    for (size_t i = 0; i < items.size(); ++i) {
        int index = static_cast<int>(i);
        int cell = columnFirst ? (axis == 0 ? index / down : index % down)
                               : (axis == 0 ? index % across : index / across);
        Put(*items[i], axis, start + static_cast<float>(cell) * (cellSize[axis] + spacing[axis]),
            cellSize[axis]);
    }
}

void GridGroup::AddTo(Stamp& stamp) const {
    LayoutGroup::AddTo(stamp);
    stamp.Add(cellSize);
    stamp.Add(spacing);
    stamp.Add(static_cast<uint64_t>(columns * 1000 + rows * 2 + columnFirst));
}

} // namespace engine
