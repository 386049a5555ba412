// The sway of the arms that hold a gun: turns a node slightly, at random. The more the scope zooms in, the
// weaker the sway.
#pragma once

#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class CameraShakeTools : public Object {
  public:
    explicit CameraShakeTools(Ref<Transform> node) : target(node) {}

    void PlayShake(float newStrength, float newSpeed);
    void StopPlayShake(); // also turns the node back
    // The sway's current part of the rotation, in degrees.
    Vector3 currentAngle() const { return currentAngle_; }

  private:
    void PlayShake(); // chooses the next angle
    void OnGameUpdate();

    const Ref<Transform> target;
    float setStrength = 1, setSpeed = 1, strength = 1, speed = 1, timer = 0;
    Vector3 targetAngle{0}, currentAngle_{0};
    bool runs_ = false;
};

} // namespace game
