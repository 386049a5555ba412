// A cell of a carousel: shows whichever item it is given, and may change its look with its place.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class CarouselCell : public Component {
  public:
    int index = -1; // of the item it shows

    // Its item, or the selection, has changed.
    virtual void ShowItem(int) {}
    // 0 at one end of the view, 0.5 in its middle, 1 at the other. It has been placed already and may move
    // itself.
    virtual void UpdatePosition(float) {}

    REFLECT(CarouselCell, Component)
};

} // namespace engine
