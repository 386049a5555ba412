#include "game/world/animals/LeaveRoute.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Layers.h"
#include "game/world/animals/Footing.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

float HitDeltaTime() {
    constexpr float kMinTimeScale = 0.35f; // the animal's lowest speed; 1 = real time
    return Time::dt > 0 ? std::max(Time::dt, kMinTimeScale * Time::realDt) : 0;
}

// The bird comes to lie on the slope of the ground. It falls through trees.
static Routine DropBird(Ref<Transform> bird, Vector3 velocity) {
    constexpr float kSpinSpeed = 260, kMaxTilt = 45; // degrees per second; degrees
    const uint32_t groundLayers = Layers::Mask({"Ground", "Building", "Water"});
    const Quaternion flightRotation = bird->Rotation();
    const float heading = ToEuler(flightRotation).y;
    float tiltFraction = 0; // 0 to 1
    std::optional<RayHit> landingHit;
    for (float fallSeconds = 0; fallSeconds < 10 && (!landingHit || tiltFraction > 0);) {
        co_await NextFrame();
        const float deltaTime = HitDeltaTime();
        if (!landingHit) {
            fallSeconds += deltaTime;
            velocity += Physics::gravity * deltaTime;
            const Vector3 movement = velocity * deltaTime;
            landingHit = Physics::Ray(bird->Position(), movement, glm::length(movement), groundLayers);
            bird->SetPosition(landingHit ? landingHit->point : bird->Position() + movement);
        }
        tiltFraction = Clamp01(tiltFraction + deltaTime * (landingHit ? -6 : 2));
        Quaternion fallRotation = FromEuler({0, heading + kSpinSpeed * fallSeconds, kMaxTilt * tiltFraction});
        if (landingHit)
            fallRotation = Quaternion(kUp, Lerp(landingHit->normal, kUp, tiltFraction)) * fallRotation;
        bird->SetRotation(Slerp(flightRotation, fallRotation, std::min(fallSeconds * 4, 1.0f)));
    }
}

struct LyingPose {
    float height;
    Quaternion rotation;
};

// Returns how the animal lies on its side at `position`: flank and legs touch the ground.
static LyingPose FindLyingPose(const Transform& animal, Vector3 position, Vector3 legDirection) {
    // Measures the ground at a distance of `kSampleDistance` metres. Where its height differs by more than
    // `kMaxHeightDifference` metres, there is a wall or a drop, which doesn't count.
    constexpr float kSampleDistance = 0.6f, kMaxHeightDifference = 0.5f;
    auto groundAt = [position](Vector3 direction) {
        const Vector3 samplePoint = position + Vector3(direction.x, 0, direction.z) * kSampleDistance;
        auto groundHit = Physics::Ray(samplePoint + kUp * 1.5f, -kUp, 3, Layers::Mask({"Ground", "Water"}));
        return groundHit && std::abs(groundHit->point.y - samplePoint.y) < kMaxHeightDifference
                   ? groundHit->point
                   : samplePoint;
    };
    const Vector3 forward = animal.Forward(), middlePoint = groundAt(Vector3(0)),
                  frontPoint = groundAt(forward), rearPoint = groundAt(-forward);
    const Vector3 slopeDirection = Normalized(frontPoint - rearPoint),
                  toLegs = groundAt(legDirection) - middlePoint;
    const Quaternion pitch(forward, slopeDirection),
        roll(pitch * legDirection, Normalized(toLegs - slopeDirection * glm::dot(toLegs, slopeDirection)));
    return {std::max(middlePoint.y, (frontPoint.y + rearPoint.y) / 2), roll * pitch * animal.Rotation()};
}

Routine LeaveRoute(Ref<Transform> animal, Ref<TimelinePlayer> route, Vector3 legDirection) {
    // The route is paused while a hit is resolved.
    const bool wasMoving = route->Playing() || route->Paused();
    const auto leaveTime = static_cast<float>(route->Time());
    route->Stop();
    if (!wasMoving || !route->timeline || route->timeline->paths.empty()) co_return;
    const TimelinePath path = route->timeline->paths.front();
    const Matrix4 routeToWorld = route->transform->LocalToWorld();
    auto positionAt = [&](float routeTime) {
        return Vector3(routeToWorld * Vector4(PlaceAt(path, routeTime), 1));
    };

    const Vector3 startPosition = animal->Position();
    auto groundHit = Physics::Ray(startPosition + kUp * 0.5f, -kUp, 300,
                                  Layers::Mask({"Ground", "Default", "Building", "Water"}));
    if (groundHit && groundHit->distance > 1) {
        const Vector3 velocity = (positionAt(leaveTime + 0.1f) - positionAt(leaveTime)) * 10.0f;
        co_await DropBird(animal, velocity + animal->Forward() * 1.5f); // forwards, to fall past its perch
        co_return;
    }

    constexpr float kSlideSeconds = 0.5f, kMaxWadingDepth = 0.35f; // the depth in metres
    const Vector3 endPosition = positionAt(leaveTime + kSlideSeconds / 2);
    const Quaternion standingRotation = animal->Rotation();
    LyingPose lyingPose = FindLyingPose(*animal, endPosition, legDirection);
    auto waterHit = Physics::Ray(startPosition + kUp * 3.0f, -kUp, 3.05f, Layers::Mask({"Water"}));
    if (waterHit) lyingPose.height = endPosition.y;
    // In deeper water, it floats, with head and back above the surface.
    if (waterHit && waterHit->point.y - startPosition.y > kMaxWadingDepth) {
        lyingPose.rotation = Quaternion(legDirection, legDirection - kUp * 1.4f) * standingRotation;
        if (auto footing = animal->Get<Footing>()) footing->SetEnabled(false);
    }
    const MaybeRef<Transform> chest = animal->Get<HuntAITransform>()->ChestPoint;
    for (float slideProgress = 0; slideProgress < 1;) {
        co_await NextFrame();
        slideProgress = std::min(slideProgress + HitDeltaTime() / kSlideSeconds, 1.0f);
        // Slowing down evenly, the animal gets half as far as it would have run.
        const float slideFraction = slideProgress * (2 - slideProgress);
        Vector3 position = positionAt(leaveTime + slideFraction * kSlideSeconds / 2) +
                           kUp * ((lyingPose.height - endPosition.y) * slideFraction);
        // Keeps the chest at the surface.
        if (waterHit && chest)
            position.y =
                std::max(position.y, waterHit->point.y - (chest->Position().y - animal->Position().y));
        animal->SetPosition(position);
        animal->SetRotation(Slerp(standingRotation, lyingPose.rotation, slideProgress * slideProgress));
    }
}

} // namespace game
