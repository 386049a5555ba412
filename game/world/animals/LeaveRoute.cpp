#include "game/world/animals/LeaveRoute.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Layers.h"
#include "game/world/animals/Footing.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

float HitDeltaTime() {
    constexpr float kSlowest = 0.35f; // the animal's lowest speed; 1 = real time
    return Time::dt > 0 ? std::max(Time::dt, kSlowest * Time::realDt) : 0;
}

// The bird comes to lie on the slope of the ground. It falls through trees.
static Routine SpinDown(Ref<Transform> bird, Vector3 pace) {
    constexpr float kSpin = 260, kTilt = 45; // degrees per second; degrees
    const uint32_t ground = Layers::Mask({"Ground", "Building", "Water"});
    const Quaternion flying = bird->Rotation();
    const float heading = ToEuler(flying).y;
    float tilt = 0; // 0 to 1
    std::optional<RayHit> met;
    for (float seconds = 0; seconds < 10 && (!met || tilt > 0);) {
        co_await NextFrame();
        const float passed = HitDeltaTime();
        if (!met) {
            seconds += passed;
            pace += Physics::gravity * passed;
            const Vector3 way = pace * passed;
            met = Physics::Ray(bird->Position(), way, glm::length(way), ground);
            bird->SetPosition(met ? met->point : bird->Position() + way);
        }
        tilt = Clamp01(tilt + passed * (met ? -6 : 2));
        Quaternion falling = FromEuler({0, heading + kSpin * seconds, kTilt * tilt});
        if (met) falling = Quaternion(kUp, Lerp(met->normal, kUp, tilt)) * falling;
        bird->SetRotation(Slerp(flying, falling, std::min(seconds * 4, 1.0f)));
    }
}

struct LyingPose {
    float height;
    Quaternion turn;
};

// Returns how the animal lies on its side at `place`: flank and legs touch the ground.
static LyingPose LieOnSide(const Transform& animal, Vector3 place, Vector3 legs) {
    // Measures the ground at a distance of `kAround` metres. Where its height differs by more than
    // `kSteepest` metres, there is a wall or a drop, which doesn't count.
    constexpr float kAround = 0.6f, kSteepest = 0.5f;
    auto land = [place](Vector3 way) {
        const Vector3 at = place + Vector3(way.x, 0, way.z) * kAround;
        auto met = Physics::Ray(at + kUp * 1.5f, -kUp, 3, Layers::Mask({"Ground", "Water"}));
        return met && std::abs(met->point.y - at.y) < kSteepest ? met->point : at;
    };
    const Vector3 ahead = animal.Forward(), middle = land(Vector3(0)), fore = land(ahead),
                  hind = land(-ahead);
    const Vector3 along = Normalized(fore - hind), beside = land(legs) - middle;
    const Quaternion pitch(ahead, along),
        roll(pitch * legs, Normalized(beside - along * glm::dot(beside, along)));
    return {std::max(middle.y, (fore.y + hind.y) / 2), roll * pitch * animal.Rotation()};
}

Routine LeaveRoute(Ref<Transform> animal, Ref<TimelinePlayer> route, Vector3 legs) {
    // The route is paused while a hit is resolved.
    const bool ran = route->Playing() || route->Paused();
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
        co_await SpinDown(animal, pace + animal->Forward() * 1.5f); // forwards, to fall past its perch
        co_return;
    }

    constexpr float kSlides = 0.5f, kShallow = 0.35f; // seconds; metres
    const Vector3 end = place(time + kSlides / 2);
    const Quaternion stood = animal->Rotation();
    LyingPose lying = LieOnSide(*animal, end, legs);
    auto water = Physics::Ray(here + kUp * 3.0f, -kUp, 3.05f, Layers::Mask({"Water"}));
    if (water) lying.height = end.y;
    if (water && water->point.y - here.y > kShallow) { // it floats, with head and back above the water
        lying.turn = Quaternion(legs, legs - kUp * 1.4f) * stood;
        if (auto footing = animal->Get<Footing>()) footing->SetEnabled(false);
    }
    const MaybeRef<Transform> chest = animal->Get<HuntAITransform>()->ChestPoint;
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        part = std::min(part + HitDeltaTime() / kSlides, 1.0f);
        // Slowing down evenly, the animal gets half as far as it would have run.
        const float slid = part * (2 - part);
        Vector3 now = place(time + slid * kSlides / 2) + kUp * ((lying.height - end.y) * slid);
        // Keeps the chest at the surface.
        if (water && chest)
            now.y = std::max(now.y, water->point.y - (chest->Position().y - animal->Position().y));
        animal->SetPosition(now);
        animal->SetRotation(Slerp(stood, lying.turn, part * part));
    }
}

} // namespace game
