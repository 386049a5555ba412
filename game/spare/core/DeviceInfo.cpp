#include "game/spare/core/DeviceInfo.h"

#include "engine/frame/Time.h"
#include "engine/input/Motion.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"

namespace game {

void GameGyroscope::StartGyroscope() {
    if (!Motion::Available()) return GameDebug::Log("该设备不支持陀螺仪！！！");
    Motion::Enable(true);
    GamePlay::Instance()->OnGameUpdate.Add(this, &GameGyroscope::OnGameUpdate);
}

void GameGyroscope::StopGyroscope() {
    Motion::Enable(false);
    if (Ref<GamePlay> gamePlay = GamePlay::Instance())
        gamePlay->OnGameUpdate.Remove(this, &GameGyroscope::OnGameUpdate);
}

void GameGyroscope::OnGameUpdate() {
    const Vector3 rotationRate = Motion::RotationRate() * factor;
    const float blendFraction = inertia > 0 ? std::min(Time::realDt / inertia, 1.f) : 1;
    temp += (Vector2(rotationRate.y, rotationRate.x) - temp) * blendFraction;
}

AsyncLoadProcess DeviceInfo::Init(AsyncLoadProcess process) {
    process.Reset();
    process.SetComplete();
    return process;
}

// Animations call these functions by name to make the device vibrate. It doesn't: at most, the call is
// logged.
class AnimationControlVibrate : public Component {
  public:
    void Vibrate(const std::string& time) { GameDebug::Log("设备震动", time); }
    void AndroidVibrate(const std::string& time) { GameDebug::Log("android震动", time); }
    void IOSVibrate(const std::string&) {}
    REFLECT(AnimationControlVibrate, Component, Vibrate, AndroidVibrate, IOSVibrate)
};
REGISTER_COMPONENT(AnimationControlVibrate)

} // namespace game
