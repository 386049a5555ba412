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
static Routine SpinDown(Ref<Transform> bird, Vector3 velocity) {
    constexpr float kSpin = 260, kTilt = 45; // degrees per second; degrees
    const uint32_t ground = Layers::Mask({"Ground", "Building", "Water"});
    const Quaternion flying = bird->Rotation();
    const float heading = ToEuler(flying).y;
    float tilt = 0; // 0 to 1
    std::optional<RayHit> landing;
    for (float seconds = 0; seconds < 10 && (!landing || tilt > 0);) {
        co_await NextFrame();
        const float passed = HitDeltaTime();
        if (!landing) {
            seconds += passed;
            velocity += Physics::gravity * passed;
            const Vector3 step = velocity * passed;
            landing = Physics::Ray(bird->Position(), step, glm::length(step), ground);
            bird->SetPosition(landing ? landing->point : bird->Position() + step);
        }
        tilt = Clamp01(tilt + passed * (landing ? -6 : 2));
        Quaternion falling = FromEuler({0, heading + kSpin * seconds, kTilt * tilt});
        if (landing) falling = Quaternion(kUp, Lerp(landing->normal, kUp, tilt)) * falling;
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
    auto groundAt = [place](Vector3 side) {
        const Vector3 at = place + Vector3(side.x, 0, side.z) * kAround;
        auto ground = Physics::Ray(at + kUp * 1.5f, -kUp, 3, Layers::Mask({"Ground", "Water"}));
        return ground && std::abs(ground->point.y - at.y) < kSteepest ? ground->point : at;
    };
    const Vector3 ahead = animal.Forward(), middle = groundAt(Vector3(0)), fore = groundAt(ahead),
                  hind = groundAt(-ahead);
    const Vector3 along = Normalized(fore - hind), toLegs = groundAt(legs) - middle;
    const Quaternion pitch(ahead, along),
        roll(pitch * legs, Normalized(toLegs - along * glm::dot(toLegs, along)));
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
        const Vector3 velocity = (place(time + 0.1f) - place(time)) * 10.0f;
        co_await SpinDown(animal, velocity + animal->Forward() * 1.5f); // forwards, to fall past its perch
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
    for (float progress = 0; progress < 1;) {
        co_await NextFrame();
        progress = std::min(progress + HitDeltaTime() / kSlides, 1.0f);
        // Slowing down evenly, the animal gets half as far as it would have run.
        const float slid = progress * (2 - progress);
        Vector3 position = place(time + slid * kSlides / 2) + kUp * ((lying.height - end.y) * slid);
        // Keeps the chest at the surface.
        if (water && chest)
            position.y = std::max(position.y, water->point.y - (chest->Position().y - animal->Position().y));
        animal->SetPosition(position);
        animal->SetRotation(Slerp(stood, lying.turn, progress * progress));
    }
}

} // namespace game
