// What a whole branch of the UI has in common: how much of it is seen, and whether fingers reach it.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class CanvasGroup final : public Component {
  public:
    float alpha = 1;             // multiplied down the tree
    bool interactable = true;    // controls below it answer touches
    bool blocksTouches = true;   // graphics below it catch touches
    bool ignoresParents = false; // groups above it don't count

    REFLECT(CanvasGroup, Component, alpha, interactable, blocksTouches, ignoresParents)
};

} // namespace engine
