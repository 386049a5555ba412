// Curves that are authored in the scene: how an animal flashes white when it is hit, and how it dissolves.
#pragma once

#include "engine/base/Curve.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class GameCurve : public Component {
  public:
    Curve aiWhiteCurve, dissolveCurve;
    REFLECT(GameCurve, Component, aiWhiteCurve, dissolveCurve)
};

} // namespace game
