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
    const Quaternion from = hunter->transform->Rotation(), to = LookRotation(toPoint);
    if (seconds <= Time::dt) co_return hunter->transform->SetRotation(to);
    for (float passed = 0; passed < seconds;) {
        co_await EndOfFrame();
        if (!hunter) co_return;
        passed += Time::dt;
        hunter->transform->SetRotation(Slerp(from, to, std::min(passed / seconds, 1.f)));
    }
    GameDebug::Log("AimToPoint End");
}

void SniperGunHunt::AimToPoint(Vector3 point, float seconds) {
    turning_.Stop();
    turning_ = StartOnRoot(game::AimToPoint(role, point, seconds));
}

// ---- Following a moving target with the view ----

void SniperGunHunt::LockTarget(Ref<Transform> target) {
    target_ = target;
    const Ref<GamePlay> root = GamePlay::Instance();
    if (!root) return;
    if (target)
        root->OnGameLateUpdate.Add(this, &SniperGunHunt::FollowTarget);
    else
        root->OnGameLateUpdate.Remove(this, &SniperGunHunt::FollowTarget);
}

void SniperGunHunt::FollowTarget() {
    constexpr float kFrame = 1 / 60.f;
    if (!target_ || !role) return LockTarget(nullptr);
    const float change = addSpeed * Time::dt / kFrame;
    _AngleSpeed += std::clamp(_TargetSpeed - _AngleSpeed, -change, change);
    Transform& eye = *role->camera->environCamera->transform;
    const Quaternion there = LookRotation(target_->Position() - eye.Position());
    eye.SetRotation(Slerp(eye.Rotation(), there, std::clamp(Time::dt * _AngleSpeed, 0.f, 1.f)));
}

} // namespace game
