// The device's gyroscope.
#pragma once

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Common.h"
#include "game/core/Singleton.h"

namespace game {

// Measures how fast the device is being turned, smoothed over time.
class GameGyroscope : public Object {
  public:
    void StartGyroscope();
    void StopGyroscope();
    void ChangeSensitivity(float value) { factor = value; }
    void ChangeInertia(float seconds) { inertia = seconds; }
    Vector2 temp{0}; // smoothed degrees per second times `factor`; x: sideways, y: upwards

  private:
    void OnGameUpdate();
    float factor = 0.1f, inertia = 0.1f; // the sensitivity; how many seconds `temp` lags behind
};

class DeviceInfo : public Singleton<DeviceInfo> {
  public:
    int FPS = 60;
    AsyncLoadProcess Init(AsyncLoadProcess process);
    void ChangeGyroscopeActive(bool isActive) {
        isActive ? gyroscope.StartGyroscope() : gyroscope.StopGyroscope();
    }
    void ChangeGyroscopeValue(float factor) { gyroscope.ChangeSensitivity(factor); }
    void ChangeGyroscopeInertia(float seconds) { gyroscope.ChangeInertia(seconds); }
    GameGyroscope gyroscope;
};

} // namespace game
