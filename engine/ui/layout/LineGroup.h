// Base class of `HorizontalGroup` and `VerticalGroup`, which place their children in a line.
#pragma once

#include "engine/ui/layout/LayoutGroup.h"

namespace engine {

class LineGroup : public LayoutGroup {
  public:
    float spacing = 0;
    // Whether children get the size that they ask for. Otherwise they keep their own.
    bool controlsWidth = false, controlsHeight = false;
    bool expandsWidth = false, expandsHeight = false; // whether children share the spare room
    bool reversed = false;

    LayoutSizes Sizes(int axis) override;
    void Arrange(int axis) override;
    void AddTo(ChangeHash& hash) const override;

    REFLECT(LineGroup, LayoutGroup, spacing, controlsWidth, controlsHeight, expandsWidth, expandsHeight,
            reversed)

  protected:
    virtual int LineAxis() const = 0; // 0 = horizontal, 1 = vertical

  private:
    LayoutSizes RequestedSizes(RectTransform& item, int axis) const;
};

} // namespace engine
