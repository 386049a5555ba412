// Applies all layout groups and size fitters, once per frame before drawing, if anything has changed. Widths
// are done before heights. For each, the size fitters run first, inner nodes before outer ones; then the
// groups, outer ones first. Scroll areas move just before all this.
#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "engine/ui/layout/LayoutElement.h"

namespace engine {

class Canvas;
class RectTransform;
class Runtime;
class ScrollArea;
struct CanvasNode;

class Layout {
  public:
    explicit Layout(Runtime& runtime);
    static Layout& Current();

    void AddScrollArea(ScrollArea& area);
    void RemoveScrollArea(ScrollArea& area);

    // Returns the sizes that a node asks for: those of its layout element if given, else the largest of its
    // other components. Never negative.
    static LayoutSizes RequestedSizes(const RectTransform& node, int axis);

  private:
    void UpdateLayouts();
    std::vector<Ref<ScrollArea>> scrollAreas_;
};

// Applies the layout of a node and everything below it immediately.
void RebuildNow(RectTransform& node);
inline void RebuildNow(const Ref<RectTransform>& node) {
    RebuildNow(*node);
}

} // namespace engine
