// Small things that glow in a person's hand.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class Tinder : public Component {
  public:
    REFLECT(Tinder, Component)
};

class Butt : public Tinder { // of a cigarette
  public:
    REFLECT(Butt, Tinder)
};

} // namespace game
