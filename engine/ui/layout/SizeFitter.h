// Gives a node the size that its content asks for.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

REFLECT_ENUM(Fit, Free, Minimum, Preferred)

class SizeFitter final : public Component {
  public:
    Fit width = Fit::Free, height = Fit::Free;

    REFLECT(SizeFitter, Component, width, height)
};

} // namespace engine
