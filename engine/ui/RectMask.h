// Clips everything below it to its rectangle. Nested masks intersect.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class RectMask final : public Component {
  public:
    Vector4 inset{0}; // left, top, right, bottom; makes the visible area smaller

    REFLECT(RectMask, Component, inset)
};

} // namespace engine
