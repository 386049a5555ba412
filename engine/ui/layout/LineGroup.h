// Places children one behind the other: what the horizontal and the vertical group have in common.
#pragma once

#include "engine/ui/layout/LayoutGroup.h"

namespace engine {

class LineGroup : public LayoutGroup {
  public:
    float spacing = 0;
    // Children get the size they ask for, else keep theirs.
    bool controlsWidth = false, controlsHeight = false;
    bool expandsWidth = false, expandsHeight = false; // and share the room that is left
    bool reversed = false;

    LayoutSizes Sizes(int axis) override;
    void Arrange(int axis) override;
    void AddTo(Stamp& stamp) const override;

    REFLECT(LineGroup, LayoutGroup, spacing, controlsWidth, controlsHeight, expandsWidth, expandsHeight,
            reversed)

  protected:
    virtual int Along() const = 0; // the axis of the line

  private:
    LayoutSizes Asked(RectTransform& item, int axis) const;
};

} // namespace engine
