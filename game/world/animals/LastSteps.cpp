#include "game/world/animals/LastSteps.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Layers.h"

namespace game {

float HitTime() {
    constexpr float kSlowest = 0.35f; // of real time
    return Time::dt > 0 ? std::max(Time::dt, kSlowest * Time::realDt) : 0;
}

// A bird lies level where it meets ground or water; branches don't hold it.
static Routine SpinDown(Ref<Transform> bird, Vector3 pace) {
    constexpr float kSpin = 260, kTilt = 45; // degrees a second; degrees to the side
    const uint32_t ground = Layers::Mask({"Ground", "Building", "Water"});
    const Quaternion flying = bird->Rotation();
    const float heading = ToEuler(flying).y;
    float tilt = 0; // 0 to 1
    bool landed = false;
    for (float seconds = 0; seconds < 10 && (!landed || tilt > 0);) {
        co_await NextFrame();
        const float passed = HitTime();
        if (!landed) {
            seconds += passed;
            pace += Physics::gravity * passed;
            const Vector3 way = pace * passed;
            auto met = Physics::Ray(bird->Position(), way, glm::length(way), ground);
            bird->SetPosition(met ? met->point : bird->Position() + way);
            landed = met.has_value();
        }
        tilt = Clamp01(tilt + passed * (landed ? -6 : 2));
        const Quaternion falling = FromEuler({0, heading + kSpin * seconds, kTilt * tilt});
        bird->SetRotation(Slerp(flying, falling, std::min(seconds * 4, 1.0f)));
    }
}

// As the animal stands, but leaning so that its legs, which come to lie on that side, touch the land there.
static Quaternion OnItsSide(const Transform& animal, Vector3 place, Vector3 legs) {
    auto land = [](Vector3 at) { return Physics::Ray(at + kUp * 1.5f, -kUp, 3, Layers::Mask({"Ground"})); };
    constexpr float kLegs = 0.6f; // metres
    auto below = land(place), beside = land(place + legs * kLegs);
    if (!below || !beside) return animal.Rotation();
    return Quaternion(legs, engine::Normalized(beside->point - below->point)) * animal.Rotation();
}

Routine LastSteps(Ref<Transform> animal, Ref<TimelinePlayer> route, Vector3 legs) {
    const bool ran = route->Playing() || route->Paused(); // it stands still while a hit is worked out
    const auto time = static_cast<float>(route->Time());
    route->Stop();
    if (!ran || !route->timeline || route->timeline->paths.empty()) co_return;
    const TimelinePath path = route->timeline->paths.front();
    const Matrix4 ground = route->transform->LocalToWorld();
    auto place = [&](float moment) { return Vector3(ground * Vector4(PlaceAt(path, moment), 1)); };

    const Vector3 here = animal->Position();
    auto below =
        Physics::Ray(here + kUp * 0.5f, -kUp, 300, Layers::Mask({"Ground", "Default", "Building", "Water"}));
    if (below && below->distance > 1) {
        const Vector3 pace = (place(time + 0.1f) - place(time)) * 10.0f;
        co_await SpinDown(animal, pace + animal->Forward() * 1.5f); // clear of its perch
        co_return;
    }

    constexpr float kSlides = 0.5f, kDraught = 0.35f; // seconds; metres under water
    auto water = Physics::Ray(here + kUp * 3.0f, -kUp, 3 - kDraught, Layers::Mask({"Water"}));
    const float rise = water ? water->point.y - kDraught - here.y : 0;
    const Quaternion stood = animal->Rotation();
    const Quaternion lies = water ? stood : OnItsSide(*animal, place(time + kSlides / 2), legs);
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        part = std::min(part + HitTime() / kSlides, 1.0f);
        // Slowing down evenly, it gets half as far as it would have run.
        const float slid = part * (2 - part);
        animal->SetPosition(place(time + slid * kSlides / 2) + kUp * (rise * slid));
        animal->SetRotation(Slerp(stood, lies, part * part));
    }
}

} // namespace game
