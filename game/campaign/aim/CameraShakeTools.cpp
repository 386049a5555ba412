#include "game/campaign/aim/CameraShakeTools.h"

#include <cmath>

#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "game/core/GamePlay.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"

namespace game {

namespace {

// Returns the strength of the sway: 0.8 without a scope, down to 0.4 as the scope zooms in.
float Share() {
    constexpr float kWidest = 60, kLeast = 0.4f;
    const Ref<Role> role = Player::player->role;
    if (!role) return kLeast;
    return kLeast + kLeast * Clamp01(role->camera->environCamera->cameraFov / kWidest);
}

} // namespace

void CameraShakeTools::PlayShake(float newStrength, float newSpeed) {
    setStrength = newStrength;
    setSpeed = newSpeed;
    PlayShake();
    if (std::exchange(runs_, true)) return;
    GamePlay::Instance()->OnGameUpdate.Add(this, &CameraShakeTools::OnGameUpdate);
}

void CameraShakeTools::PlayShake() {
    constexpr float kDegrees = 5;
    const float share = Share(), chance = Random::Float();
    strength = setStrength * share;
    speed = setSpeed * share * strength;
    targetAngle.x += (targetAngle.x > 0 ? -chance : chance) * strength * kDegrees;
    targetAngle.y += (targetAngle.y > 0 ? chance - 1 : 1 - chance) * strength * kDegrees;
}

void CameraShakeTools::OnGameUpdate() {
    if (!target) return;
    constexpr float kEach = 6; // degrees per second
    timer += Time::dt;
    const Vector3 step = Normalized(targetAngle - currentAngle_) * kEach * Time::dt * speed;
    target->SetLocalEulerAngles(target->LocalEulerAngles() + step);
    currentAngle_ += step;
    if (timer <= 2 && timer * speed <= 0.5f) return;
    PlayShake();
    timer = 0;
}

void CameraShakeTools::StopPlayShake() {
    if (!std::exchange(runs_, false)) return;
    if (Ref<GamePlay> root = GamePlay::Instance())
        root->OnGameUpdate.Remove(this, &CameraShakeTools::OnGameUpdate);
    if (target) target->SetLocalEulerAngles(target->LocalEulerAngles() - currentAngle_);
    currentAngle_ = targetAngle = Vector3(0);
}

} // namespace game
