// The root of a creature's model: it flashes when it is hit.
#pragma once

#include <vector>

#include "engine/frame/Tween.h"
#include "engine/render/Renderer.h"
#include "game/core/Common.h"

namespace game {

class AIBase;

class AITransform : public Component {
  public:
    Ref<AIBase> parent; // none for a copy, such as the one that shows a kill again
    MaybeRef<Transform> HeadPoint, ChestPoint;
    MaybeRef<Renderer> Render;
    std::vector<Ref<Renderer>> Renders; // more that flash

    // White at full strength is 1. In real time: a shot slows the game.
    void SplashWhite(float endValue, float duration, float delay);

    REFLECT(AITransform, Component, HeadPoint, ChestPoint, Render, Renders)

  private:
    void SetWhite(float value);
    engine::Tween flash_;
};

} // namespace game
