// A part of the HUD that slides in while it fades in.
#pragma once

#include "engine/ui/UiTweens.h"
#include "game/core/Common.h"

namespace game {

class MoveFadeAimItem : public Component {
  public:
    Vector2 offsetMove{0, 40};        // the start of the movement, relative to its end
    float animTime = 0.2f, delay = 0; // seconds

    void ResetFromPosition(); // makes the current position the end of the movement
    void ToPrePlayAnim();
    void PlayAnim(); // with the sound of an opening panel
    void PlayAnimNoAudio() { SlideIn(nullptr); }
    void ResetAnim(); // jumps to the end
    void SetToEnd() { ResetAnim(); }

    void OnCreated() override { ResetFromPosition(); }
    REFLECT(MoveFadeAimItem, Component, offsetMove, animTime, delay)

  private:
    void SlideIn(std::function<void()> onStart);
    Vector2 fromPosition{0}; // the end of the movement, in spite of its name
    Sequence tween;          // the running movement
};

} // namespace game
