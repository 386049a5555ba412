// Base of what places the nodes below it.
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

    // Places the children along an axis, when the group's own size is settled there.
    virtual void Arrange(int axis) = 0;
    virtual void AddTo(Stamp& stamp) const; // its settings

    REFLECT(LayoutGroup, Component, padding, alignment)

  protected:
    std::vector<RectTransform*> Items() const; // active children that take part
    float Before(int axis) const { return axis == 0 ? padding.x : padding.y; } // the padding at the start
    float Paddings(int axis) const { return axis == 0 ? padding.x + padding.z : padding.y + padding.w; }
    float Share(int axis) const; // 0, 0.5 or 1 of the free room lies before the items
    // From the group's left or top edge. A length below 0 leaves the size alone.
    void Put(RectTransform& item, int axis, float start, float length = -1) const;
};

} // namespace engine
