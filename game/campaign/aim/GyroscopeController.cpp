#include "game/campaign/aim/GyroscopeController.h"

#include <cmath>

#include "engine/frame/Time.h"
#include "engine/input/Motion.h"

namespace game {

REGISTER_COMPONENT(GyroscopeController)

Ref<GyroscopeController> GyroscopeController::Instance() {
    static Ref<GyroscopeController> instance;
    if (!instance) instance = Create("GyroscopeController")->Add<GyroscopeController>();
    return instance;
}

void GyroscopeController::SetEnableGyro(bool isEnabled) {
    Motion::Enable(isEnabled);
}

void GyroscopeController::OnUpdate() {
    deviceAngles_ += Motion::RotationRate() * Time::realDt;
}

Vector3 GyroscopeController::GetAngle() const {
    if (!Motion::Available()) return Vector3(0);
    return {-SetAngle(deviceAngles_.x), -SetAngle(deviceAngles_.y), SetAngle(deviceAngles_.z)};
}

Vector3 GyroscopeController::GetCurrentAngle() {
    const Vector3 angle = GetAngle(), angleChange = angle - std::exchange(lastAngle, angle);
    return {SetAngle(angleChange.x), SetAngle(angleChange.y), SetAngle(angleChange.z)};
}

float GyroscopeController::SetAngle(float degrees) {
    return std::remainder(degrees, 360.f);
}

} // namespace game
