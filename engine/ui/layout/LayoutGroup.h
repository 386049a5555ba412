// Base class of groups, which place their child nodes.
#pragma once

#include <vector>

#include "engine/ui/RectTransform.h"
#include "engine/ui/layout/LayoutElement.h"

namespace engine {

REFLECT_ENUM(Alignment, UpperLeft, UpperCentre, UpperRight, MiddleLeft, MiddleCentre, MiddleRight, LowerLeft,
             LowerCentre, LowerRight)

class LayoutGroup : public Component, public LayoutSource {
  public:
    Vector4 padding{0}; // left, top, right, bottom
    Alignment alignment = Alignment::UpperLeft;

    // Places the children along an axis. The group's own size along this axis is already final.
    virtual void Arrange(int axis) = 0;
    virtual void AddTo(ChangeHash& hash) const; // adds the group's settings to the layout's hash

    REFLECT(LayoutGroup, Component, padding, alignment)

  protected:
    std::vector<RectTransform*> Items() const; // active children that take part
    float StartPadding(int axis) const { return axis == 0 ? padding.x : padding.y; }
    float PaddingSum(int axis) const { return axis == 0 ? padding.x + padding.z : padding.y + padding.w; }
    float AlignmentFraction(int axis) const; // share of the free room that lies before the items: 0, 0.5 or 1
    // Places an item at a distance from the group's left or top edge. A negative length keeps its size.
    void PlaceItem(RectTransform& item, int axis, float start, float length = -1) const;
};

} // namespace engine
