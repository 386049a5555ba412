// Something of the HUD that comes in from the side and out of nothing.
#pragma once

#include "engine/ui/UiTweens.h"
#include "game/core/Common.h"

namespace game {

class MoveFadeAimItem : public engine::Component {
  public:
    Vector2 offsetMove{0, 40};        // from where it comes
    float animTime = 0.2f, delay = 0; // seconds

    void ResetFromPosition(); // it belongs where it is now
    void ToPrePlayAnim();
    void PlayAnim(); // with the sound of a panel
    void PlayAnimNoAudio() { Play(nullptr); }
    void ResetAnim(); // it is there
    void SetToEnd() { ResetAnim(); }

    void OnCreated() override { ResetFromPosition(); }
    REFLECT(MoveFadeAimItem, engine::Component, offsetMove, animTime, delay)

  private:
    void Play(std::function<void()> begins);
    Vector2 fromPosition{0};
    engine::Sequence tween;
};

} // namespace game
