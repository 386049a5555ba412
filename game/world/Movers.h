// What never stands still in a scene: a mill's sails, and a cart that comes again and again.
#pragma once

#include "engine/frame/Tween.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

class FengChe : public Component {
  public:
    Vector3 dir{0}; // round its own axes, in tens of degrees a second
    void OnUpdate() override;
    REFLECT(FengChe, Component, dir)
};

class HuoChe : public Component {
  public:
    Vector3 toPos{0}; // below its parent, as where it stands at first
    float preDelay = 0, afterDelay = 0, duration = 1;
    void OnStarted() override;
    void OnDestroyed() override { way_.Kill(); }
    REFLECT(HuoChe, Component, toPos, preDelay, afterDelay, duration)

  private:
    engine::Sequence way_;
};

} // namespace game
