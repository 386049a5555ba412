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

constexpr float kFarthest = 300;
constexpr float kLookAhead = 1.1f; // length of the ray, as a multiple of the frame's step
// Fitting an animal's collider to its pose takes time. It is only done close to the animal, or at the end of
// a recorded flight.
constexpr float kNear = 3.5f;        // metres
constexpr float kLastStretch = 0.1f; // seconds

} // namespace

void HuntBullet::OnCreated() {
    if (EffectObj) EffectObj->SetActive(false);
}

void HuntBullet::SetBulletInfo(const HunterBulletInfo* info, float speed) {
    BulletInfo = info;
    Speed = speed;
}

void HuntBullet::ShowFlight(bool flies) {
    if (!FlightObj) return;
    FlightObj->SetActive(flies);
    if (projectile) projectile->SetActive(!flies);
}

void HuntBullet::SetDir(Vector3 direction, Animals animals) {
    Dir = direction;
    animals_ = std::move(animals);
    distance_ = 0;
    flies_ = true;
    ShowFlight(true);
}

void HuntBullet::OnUpdate() {
    if (!flies_) return;
    const float step = Speed * Time::dt;
    distance_ += step;
    const Vector3 ahead = transform->Forward();
    auto hit = Physics::Ray(transform->Position(), ahead, step * kLookAhead, Util::HuntHitLayer());
    if (hit || distance_ >= kFarthest) return Land(hit);
    transform->SetPosition(transform->Position() + step * ahead);
    const Vector3 next = transform->Position() + step * ahead;
    for (const auto& animal : animals_)
        if (animal && glm::distance(animal->transform->Position(), next) < kNear) animal->BackMeshCollider();
}

void HuntBullet::Land(const std::optional<RayHit>& hit) {
    flies_ = false;
    if (hit) {
        const std::string& on = Layers::Name(hit->collider->object->layer);
        if (on == "Default" || on == "Building")
            AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Gun,
                                          on == "Default" ? "zidan_Iron" : "zidan_Concrete");
    }
    if (OnHit) OnHit(*this, hit);
}

void HuntBullet::FlyTime(float seconds, Animals animals) {
    animals_ = std::move(animals);
    ShowFlight(true);
    StartRoutine(this, Fly(seconds));
}

Routine HuntBullet::Fly(float seconds) {
    while (seconds > 0) {
        co_await EndOfFrame();
        transform->SetPosition(transform->Position() + Speed * Time::dt * transform->Forward());
        seconds -= Time::dt;
        if (seconds >= kLastStretch) continue;
        for (const auto& animal : animals_)
            if (animal && animal->parent && !animal->parent->isDead()) animal->BackMeshCollider();
    }
    Land(std::nullopt);
}

void HuntBullet::ShowEffect() {
    ShowFlight(false);
    if (!EffectObj) return;
    EffectObj->SetActive(true);
    for (const auto& each : EffectObj->AllBelow<ParticleSystem>(true)) each->Play();
}

} // namespace game
