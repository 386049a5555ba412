// Sets the opacity of a whole branch of the UI, and whether it reacts to touches.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class CanvasGroup final : public Component {
  public:
    float alpha = 1;             // multiplied by that of the groups above
    bool interactable = true;    // controls below it can be used
    bool blocksTouches = true;   // graphics below it catch touches
    bool ignoresParents = false; // groups above it have no effect here

    REFLECT(CanvasGroup, Component, alpha, interactable, blocksTouches, ignoresParents)
};

} // namespace engine
