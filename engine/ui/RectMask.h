// Cuts everything below it to its rectangle. Nested masks intersect.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class RectMask final : public Component {
  public:
    Vector4 inset{0}; // left, top, right, bottom: cuts that much further inside

    REFLECT(RectMask, Component, inset)
};

} // namespace engine
