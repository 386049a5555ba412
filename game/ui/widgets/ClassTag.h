// The head of a tag: it has the colour of a thing's class, and as many bars beside the name.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class ClassTag : public engine::Component {
  public:
    std::vector<Color> colours; // of the classes 1 to 6
    void Show(int grade);       // what is no class leaves it as it is
    REFLECT(ClassTag, engine::Component, colours)
};

} // namespace game
