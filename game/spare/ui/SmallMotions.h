// Little movements that templates add to a node.
#pragma once

#include <vector>

#include "engine/frame/Timers.h"
#include "engine/frame/TweenComponent.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"

namespace game {

// Wanders about a point: a hand that isn't quite steady.
class UIShakeTools : public engine::Component {
  public:
    bool ShakeOnEnable = false; // also allows shaking at all
    float range = 0, speed = 0; // units; units a second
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
    float speed = 100; // degrees a second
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

// Starts its object's tweens over while no camera sees it, and ends them a second after one does: they have
// then been played without being watched.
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
