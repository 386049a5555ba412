// How the device is held: degrees round each axis since somebody began to ask.
#pragma once

#include "engine/base/Math.h"
#include "game/core/SceneSingleton.h"

namespace game {

class GyroscopeController : public engine::Component {
  public:
    static Ref<GyroscopeController> Instance(); // made when it is first asked for

    void SetEnableGyro(bool enable);
    Vector3 GetAngle() const;  // as it is held; nothing without a gyroscope
    Vector3 GetCurrentAngle(); // how far it was turned since the last call, with its sign
    void SetStartAngle() { startAngle = GetAngle(); }
    Vector3 startAngle{0};
    static float SetAngle(float degrees); // -180 to 180

    void OnCreated() override { SetEnableGyro(true); }
    void OnDestroyed() override { SetEnableGyro(false); }
    void OnUpdate() override;
    REFLECT(GyroscopeController, engine::Component)

  private:
    Vector3 attitude_{0}, lastAngle{0};
};

} // namespace game
