// The sway of arms that hold a gun: it turns a node a little this way and that. The closer the scope, the
// less.
#pragma once

#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class CameraShakeTools : public engine::Object {
  public:
    explicit CameraShakeTools(Ref<Transform> node) : target(node) {}

    void PlayShake(float newStrength, float newSpeed);
    void StopPlayShake();                                  // and the node is turned back
    Vector3 currentAngle() const { return currentAngle_; } // degrees that it is turned by now

  private:
    void PlayShake(); // to another place
    void OnGameUpdate();

    const Ref<Transform> target;
    float setStrength = 1, setSpeed = 1, strength = 1, speed = 1, timer = 0;
    Vector3 targetAngle{0}, currentAngle_{0};
    bool runs_ = false;
};

} // namespace game
