// The root of an animal's or a person's model. Makes the model flash when it is hit.
#pragma once

#include <vector>

#include "engine/frame/Tween.h"
#include "engine/render/Renderer.h"
#include "game/core/Common.h"

namespace game {

class AIBase;

class AITransform : public Component {
  public:
    Ref<AIBase> parent; // null for a copy, such as the one in the kill replay
    MaybeRef<Transform> HeadPoint, ChestPoint;
    MaybeRef<Renderer> Render;
    std::vector<Ref<Renderer>> Renders; // other renderers that flash

    // Fades to `endValue` (1 = white), then resets at once. In real time, because a shot slows the game.
    void SplashWhite(float endValue, float duration, float delay);

    REFLECT(AITransform, Component, HeadPoint, ChestPoint, Render, Renders)

  private:
    void SetWhiteness(float whiteness);
    Tween flashTween_;
};

} // namespace game
