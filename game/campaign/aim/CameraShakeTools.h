// Makes the aim sway while the hunter holds a gun: turns the hunter slightly, at random. The more the scope
// zooms in, the weaker the sway.
#pragma once

#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class CameraShakeTools : public Object {
  public:
    explicit CameraShakeTools(Ref<Transform> hunter) : target(hunter) {}

    void PlayShake(float newStrength, float newSpeed);
    void StopPlayShake(); // also turns the hunter back
    // How far the sway has turned the hunter, in degrees.
    Vector3 currentAngle() const { return currentAngle_; }

  private:
    void PlayShake(); // chooses the next angle
    void OnGameUpdate();

    const Ref<Transform> target; // the hunter
    // `setStrength` and `setSpeed` are those of the last request; `strength` and `speed` also depend on the
    // zoom. `timer` measures the seconds between two choices of an angle.
    float setStrength = 1, setSpeed = 1, strength = 1, speed = 1, timer = 0;
    Vector3 targetAngle{0}, currentAngle_{0}; // how far the sway turns the hunter next, and now
    bool isPlaying_ = false;
};

} // namespace game
