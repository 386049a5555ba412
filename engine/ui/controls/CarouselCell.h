// Base class of a carousel's cells. A cell shows the item that it is given, and may change its look with its
// position.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class CarouselCell : public Component {
  public:
    int index = -1; // of the item it shows

    // Called when the cell's item or the selection has changed.
    virtual void ShowItem(int) {}
    // Called after the carousel has placed the cell. The cell may then change its own placement. The position
    // is 0 at one end of the view, 0.5 in the middle and 1 at the other end.
    virtual void UpdatePosition(float) {}

    REFLECT(CarouselCell, Component)
};

} // namespace engine
