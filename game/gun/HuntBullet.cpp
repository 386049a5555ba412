#include "game/gun/HuntBullet.h"

#include "engine/frame/Time.h"
#include "engine/render/effects/ParticleSystem.h"
#include "engine/scene/Layers.h"
#include "game/core/Util.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

REGISTER_COMPONENT(HuntBullet)

namespace {

constexpr float kMaxFlightDistance = 300;
constexpr float kRayLengthFactor = 1.1f; // length of the ray, as a multiple of the frame's step
// Fitting an animal's collider to its pose takes time. It is only done close to the animal, or at the end of
// a recorded flight.
constexpr float kColliderFitDistance = 3.5f; // metres
constexpr float kColliderFitSeconds = 0.1f;  // seconds

} // namespace

void HuntBullet::OnCreated() {
    if (EffectObj) EffectObj->SetActive(false);
}

void HuntBullet::SetBulletInfo(const HunterBulletInfo* info, float speed) {
    BulletInfo = info;
    Speed = speed;
}

void HuntBullet::ShowFlight(bool isFlying) {
    if (!FlightObj) return;
    FlightObj->SetActive(isFlying);
    if (projectile) projectile->SetActive(!isFlying);
}

void HuntBullet::SetDir(Vector3 direction, Animals animals) {
    Dir = direction;
    livingAnimals_ = std::move(animals);
    flownDistance_ = 0;
    isFlying_ = true;
    ShowFlight(true);
}

void HuntBullet::OnUpdate() {
    if (!isFlying_) return;
    const float stepLength = Speed * Time::dt;
    flownDistance_ += stepLength;
    const Vector3 direction = transform->Forward();
    auto hit =
        Physics::Ray(transform->Position(), direction, stepLength * kRayLengthFactor, Util::HuntHitLayer());
    if (hit || flownDistance_ >= kMaxFlightDistance) return FinishFlight(hit);
    transform->SetPosition(transform->Position() + stepLength * direction);
    const Vector3 nextPosition = transform->Position() + stepLength * direction;
    for (const auto& animal : livingAnimals_)
        if (animal && glm::distance(animal->transform->Position(), nextPosition) < kColliderFitDistance)
            animal->BackMeshCollider();
}

void HuntBullet::FinishFlight(const std::optional<RayHit>& hit) {
    isFlying_ = false;
    if (hit) {
        const std::string& layerName = Layers::Name(hit->collider->object->layer);
        if (layerName == "Default" || layerName == "Building")
            AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Gun,
                                          layerName == "Default" ? "zidan_Iron" : "zidan_Concrete");
    }
    if (OnHit) OnHit(*this, hit);
}

void HuntBullet::FlyTime(float seconds, Animals animals) {
    livingAnimals_ = std::move(animals);
    ShowFlight(true);
    StartRoutine(this, FlyFor(seconds));
}

Routine HuntBullet::FlyFor(float seconds) {
    while (seconds > 0) {
        co_await EndOfFrame();
        transform->SetPosition(transform->Position() + Speed * Time::dt * transform->Forward());
        seconds -= Time::dt;
        if (seconds >= kColliderFitSeconds) continue;
        for (const auto& animal : livingAnimals_)
            if (animal && animal->parent && !animal->parent->isDead()) animal->BackMeshCollider();
    }
    FinishFlight(std::nullopt);
}

void HuntBullet::ShowEffect() {
    ShowFlight(false);
    if (!EffectObj) return;
    EffectObj->SetActive(true);
    for (const auto& each : EffectObj->AllBelow<ParticleSystem>(true)) each->Play();
}

} // namespace game
