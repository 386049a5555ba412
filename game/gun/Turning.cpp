// Turns the hunter and the view without a touch on the screen.
#include <algorithm>

#include "engine/base/Math.h"
#include "engine/frame/Time.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/core/Singleton.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"

namespace game {

// ---- Turning the hunter towards a point ----

Routine AimToPoint(Ref<Role> hunter, Vector3 point, float seconds) {
    const Vector3 toPoint = point - hunter->camera->transform->Position();
    if (Normalized(toPoint) == Vector3(0)) co_return; // the point is at the camera
    const Quaternion startRotation = hunter->transform->Rotation(), targetRotation = LookRotation(toPoint);
    if (seconds <= Time::dt) co_return hunter->transform->SetRotation(targetRotation);
    for (float elapsedSeconds = 0; elapsedSeconds < seconds;) {
        co_await EndOfFrame();
        if (!hunter) co_return;
        elapsedSeconds += Time::dt;
        hunter->transform->SetRotation(
            Slerp(startRotation, targetRotation, std::min(elapsedSeconds / seconds, 1.f)));
    }
    GameDebug::Log("AimToPoint End");
}

void SniperGunHunt::AimToPoint(Vector3 point, float seconds) {
    aimToPointRoutine_.Stop();
    aimToPointRoutine_ = StartOnRoot(game::AimToPoint(role, point, seconds));
}

// ---- Following a moving target with the view ----

void SniperGunHunt::LockTarget(Ref<Transform> target) {
    followedTarget_ = target;
    const Ref<GamePlay> gamePlay = GamePlay::Instance();
    if (!gamePlay) return;
    if (target)
        gamePlay->OnGameLateUpdate.Add(this, &SniperGunHunt::FollowTarget);
    else
        gamePlay->OnGameLateUpdate.Remove(this, &SniperGunHunt::FollowTarget);
}

void SniperGunHunt::FollowTarget() {
    constexpr float kFrameSeconds = 1 / 60.f;
    if (!followedTarget_ || !role) return LockTarget(nullptr);
    const float maxSpeedChange = addSpeed * Time::dt / kFrameSeconds;
    _AngleSpeed += std::clamp(_TargetSpeed - _AngleSpeed, -maxSpeedChange, maxSpeedChange);
    Transform& cameraTransform = *role->camera->environCamera->transform;
    const Quaternion targetRotation = LookRotation(followedTarget_->Position() - cameraTransform.Position());
    cameraTransform.SetRotation(
        Slerp(cameraTransform.Rotation(), targetRotation, std::clamp(Time::dt * _AngleSpeed, 0.f, 1.f)));
}

} // namespace game
