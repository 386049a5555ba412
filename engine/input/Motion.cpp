#include "engine/input/Motion.h"

#include <optional>
#include <utility>

#include <SDL.h>
#include <glm/trigonometric.hpp>

namespace engine {

namespace {

std::optional<Vector3> simulatedRotationRate;
SDL_Sensor* gyroscope = nullptr;
bool isMotionEnabled = false;

int FindGyroscopeIndex() {
    if (!SDL_WasInit(SDL_INIT_SENSOR) && SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return -1;
    for (int i = 0; i < SDL_NumSensors(); ++i)
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_GYRO) return i;
    return -1;
}

} // namespace

bool Motion::Available() {
    return simulatedRotationRate || FindGyroscopeIndex() >= 0;
}

void Motion::Enable(bool isEnabled) {
    isMotionEnabled = isEnabled;
    if (isEnabled && !gyroscope) {
        if (const int sensorIndex = FindGyroscopeIndex(); sensorIndex >= 0)
            gyroscope = SDL_SensorOpen(sensorIndex);
    } else if (!isEnabled && gyroscope) {
        SDL_SensorClose(std::exchange(gyroscope, nullptr));
    }
}

Vector3 Motion::RotationRate() {
    if (!isMotionEnabled) return Vector3(0);
    if (simulatedRotationRate) return *simulatedRotationRate;
    float radiansPerSecond[3] = {};
    if (gyroscope) SDL_SensorGetData(gyroscope, radiansPerSecond, 3);
    return glm::degrees(Vector3(radiansPerSecond[0], radiansPerSecond[1], radiansPerSecond[2]));
}

void Motion::Feed(Vector3 degreesPerSecond) {
    simulatedRotationRate = degreesPerSecond;
}

} // namespace engine
