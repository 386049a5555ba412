// Scenery that never stops moving: the sails of a windmill, and a cart that repeats its way.
#pragma once

#include "engine/frame/Tween.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

class FengChe : public Component {
  public:
    Vector3 dir{0}; // rotation about the local axes, in tens of degrees per second
    void OnUpdate() override;
    REFLECT(FengChe, Component, dir)
};

class HuoChe : public Component {
  public:
    Vector3 toPos{0}; // local position; the cart starts where it stands in the scene
    float preDelay = 0, afterDelay = 0, duration = 1;
    void OnStarted() override;
    void OnDestroyed() override { sequence_.Kill(); }
    REFLECT(HuoChe, Component, toPos, preDelay, afterDelay, duration)

  private:
    Sequence sequence_; // moves the cart, over and over
};

} // namespace game
