// The coloured strip at the top of an item's card. Its colour, and the number of bars beside the item's name,
// show the item's class.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class ClassTag : public Component {
  public:
    std::vector<Color> colours; // of classes 1 to 6
    void Show(int grade);       // ignores a `grade` that is no class
    REFLECT(ClassTag, Component, colours)
};

} // namespace game
