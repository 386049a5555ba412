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
float ScopeSwayFactor() {
    constexpr float kMaxFov = 60, kMinFactor = 0.4f;
    const Ref<Role> role = Player::player->role;
    if (!role) return kMinFactor;
    return kMinFactor + kMinFactor * Clamp01(role->camera->environCamera->cameraFov / kMaxFov);
}

} // namespace

void CameraShakeTools::PlayShake(float newStrength, float newSpeed) {
    setStrength = newStrength;
    setSpeed = newSpeed;
    PlayShake();
    if (std::exchange(isPlaying_, true)) return;
    GamePlay::Instance()->OnGameUpdate.Add(this, &CameraShakeTools::OnGameUpdate);
}

void CameraShakeTools::PlayShake() {
    constexpr float kMaxDegrees = 5;
    const float swayFactor = ScopeSwayFactor(), randomFraction = Random::Float();
    strength = setStrength * swayFactor;
    speed = setSpeed * swayFactor * strength;
    targetAngle.x += (targetAngle.x > 0 ? -randomFraction : randomFraction) * strength * kMaxDegrees;
    targetAngle.y += (targetAngle.y > 0 ? randomFraction - 1 : 1 - randomFraction) * strength * kMaxDegrees;
}

void CameraShakeTools::OnGameUpdate() {
    if (!target) return;
    constexpr float kDegreesPerSecond = 6;
    timer += Time::dt;
    const Vector3 step = Normalized(targetAngle - currentAngle_) * kDegreesPerSecond * Time::dt * speed;
    target->SetLocalEulerAngles(target->LocalEulerAngles() + step);
    currentAngle_ += step;
    if (timer <= 2 && timer * speed <= 0.5f) return;
    PlayShake();
    timer = 0;
}

void CameraShakeTools::StopPlayShake() {
    if (!std::exchange(isPlaying_, false)) return;
    if (Ref<GamePlay> gamePlay = GamePlay::Instance())
        gamePlay->OnGameUpdate.Remove(this, &CameraShakeTools::OnGameUpdate);
    if (target) target->SetLocalEulerAngles(target->LocalEulerAngles() - currentAngle_);
    currentAngle_ = targetAngle = Vector3(0);
}

} // namespace game
