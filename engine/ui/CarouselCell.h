// A cell of a carousel: shows whichever item it is given, and may change its look with its place.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class CarouselCell : public Component {
  public:
    int index = -1; // of the item it shows

    virtual void ShowItem(int) {}       // also called again when the selection changed or the items did
    virtual void UpdatePosition(float) {} // 0 at one end of the view, 0.5 in its middle, 1 at the other

    REFLECT(CarouselCell, Component)
};

} // namespace engine
