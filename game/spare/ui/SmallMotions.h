// Small animations that templates add to an object.
#pragma once

#include <vector>

#include "engine/frame/Timers.h"
#include "engine/frame/TweenComponent.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"

namespace game {

// Moves randomly around a point, like an unsteady hand.
class UIShakeTools : public Component {
  public:
    bool ShakeOnEnable = false; // if false, `Shake` does nothing
    float range = 0, speed = 0; // in UI units; in UI units per second
    Vector2 initialPos{0};

    void SetRangeSpeed(float newRange, float newSpeed);
    void Shake();
    void StopShake();
    void OnEnabled() override;
    REFLECT(UIShakeTools, Component, ShakeOnEnable, range, speed, initialPos)

  private:
    Tween tweener; // moves to the next random point
};

class RotateZ : public Component {
  public:
    float speed = 100; // degrees per second
    void OnUpdate() override;
    REFLECT(RotateZ, Component, speed)
};

class ItemAutoDestroy : public Component {
  public:
    float DestroyTime = 3;
    void OnUpdate() override;
    REFLECT(ItemAutoDestroy, Component, DestroyTime)

  private:
    float time = 0; // seconds since the start
};

// Restarts the object's tweens when the object leaves the view. A second after it has come into view, the
// tweens jump to their end.
class TweenControl : public Component {
  public:
    void SetTweenEnable(bool isMoving);
    void OnStarted() override;
    void OnUpdate() override;
    REFLECT(TweenControl, Component)

  private:
    std::vector<Ref<TweenComponent>> _Animations; // the tweens on the same object
    Cancellable _Cor;                             // ends the tweens after a second
    bool wasSeen_ = false;
};

} // namespace game
