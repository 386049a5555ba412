// Settles all layout groups and size fitters: once a frame, before drawing, when something changed. Widths go
// first, inner nodes before outer ones. Scroll areas move on just before.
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

    void Join(ScrollArea& area);
    void Leave(ScrollArea& area);

    // What a node asks for: its layout element first, then the largest wish of its other components; never
    // below 0.
    static LayoutSizes Asked(const RectTransform& node, int axis);

  private:
    void Run();
    std::vector<Ref<ScrollArea>> areas_;
};

// Settles a node and everything below it at once.
void RebuildNow(RectTransform& node);
inline void RebuildNow(const Ref<RectTransform>& node) {
    RebuildNow(*node);
}

} // namespace engine
