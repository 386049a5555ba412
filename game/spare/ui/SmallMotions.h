// Small animations that templates add to an object.
#pragma once

#include <vector>

#include "engine/frame/Timers.h"
#include "engine/frame/TweenComponent.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"

namespace game {

// Moves randomly around a point, like an unsteady hand.
class UIShakeTools : public engine::Component {
  public:
    bool ShakeOnEnable = false; // if false, `Shake` does nothing
    float range = 0, speed = 0; // in UI units; in UI units per second
    Vector2 initialPos{0};

    void SetRangeSpeed(float newRange, float newSpeed);
    void Shake();
    void StopShake();
    void OnEnabled() override;
    REFLECT(UIShakeTools, engine::Component, ShakeOnEnable, range, speed, initialPos)

  private:
    Tween tweener;
};

class RotateZ : public engine::Component {
  public:
    float speed = 100; // degrees per second
    void OnUpdate() override;
    REFLECT(RotateZ, engine::Component, speed)
};

class ItemAutoDestroy : public engine::Component {
  public:
    float DestroyTime = 3;
    void OnUpdate() override;
    REFLECT(ItemAutoDestroy, engine::Component, DestroyTime)

  private:
    float time = 0;
};

// Restarts the object's tweens when it goes out of view, and completes them a second after it is visible
// again. So the tweens have ended when the player looks at the object.
class TweenControl : public engine::Component {
  public:
    void SetTweenEnable(bool isMoving);
    void OnStarted() override;
    void OnUpdate() override;
    REFLECT(TweenControl, engine::Component)

  private:
    std::vector<Ref<TweenComponent>> _Animations;
    Cancellable _Cor;
    bool wasSeen_ = false;
};

} // namespace game
