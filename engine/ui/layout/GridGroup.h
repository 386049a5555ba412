// Places its children in a grid of equal cells.
#pragma once

#include "engine/ui/layout/LayoutGroup.h"

namespace engine {

class GridGroup final : public LayoutGroup {
  public:
    Vector2 cellSize{100};
    Vector2 spacing{0};
    int columns = 0; // 0 = given by `rows`, or else as many as fit
    int rows = 0;    // used if `columns` is 0
    bool columnFirst = false;

    LayoutSizes Sizes(int axis) override;
    void Arrange(int axis) override;
    void AddTo(ChangeHash& hash) const override;

    REFLECT(GridGroup, LayoutGroup, cellSize, spacing, columns, rows, columnFirst)

  private:
    void CountColumnsAndRows(int itemCount, int& columnCount, int& rowCount) const;
};

} // namespace engine
