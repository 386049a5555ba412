#include "engine/input/Motion.h"

#include <optional>
#include <utility>

#include <SDL.h>
#include <glm/trigonometric.hpp>

namespace engine {

namespace {

std::optional<Vector3> fed;
SDL_Sensor* gyroscope = nullptr;
bool isOn = false;

int Find() {
    if (!SDL_WasInit(SDL_INIT_SENSOR) && SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return -1;
    for (int i = 0; i < SDL_NumSensors(); ++i)
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_GYRO) return i;
    return -1;
}

} // namespace

bool Motion::Available() {
    return fed || Find() >= 0;
}

void Motion::Enable(bool on) {
    isOn = on;
    if (on && !gyroscope) {
        if (const int index = Find(); index >= 0) gyroscope = SDL_SensorOpen(index);
    } else if (!on && gyroscope) {
        SDL_SensorClose(std::exchange(gyroscope, nullptr));
    }
}

Vector3 Motion::Turn() {
    if (!isOn) return Vector3(0);
    if (fed) return *fed;
    float radians[3] = {};
    if (gyroscope) SDL_SensorGetData(gyroscope, radians, 3);
    return glm::degrees(Vector3(radians[0], radians[1], radians[2]));
}

void Motion::Feed(Vector3 degreesASecond) {
    fed = degreesASecond;
}

} // namespace engine
