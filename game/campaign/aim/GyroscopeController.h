// Measures how the device is turned: degrees around each axis since `OnCreated`.
#pragma once

#include "engine/base/Math.h"
#include "game/core/SceneSingleton.h"

namespace game {

class GyroscopeController : public Component {
  public:
    static Ref<GyroscopeController> Instance(); // created by the first call

    void SetEnableGyro(bool isEnabled);
    Vector3 GetAngle() const;  // of the device now; 0 without a gyroscope
    Vector3 GetCurrentAngle(); // the change since the last call, from -180 to 180
    void SetStartAngle() { startAngle = GetAngle(); }
    Vector3 startAngle{0};
    static float SetAngle(float degrees); // wraps an angle to -180 to 180

    void OnCreated() override { SetEnableGyro(true); }
    void OnDestroyed() override { SetEnableGyro(false); }
    void OnUpdate() override;
    REFLECT(GyroscopeController, Component)

  private:
    Vector3 deviceAngles_{0}, lastAngle{0}; // degrees: now; at the last `GetCurrentAngle`
};

} // namespace game
