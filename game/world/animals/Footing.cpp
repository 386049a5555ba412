#include "game/world/animals/Footing.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Layers.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/LeaveRoute.h"

namespace game {

REGISTER_COMPONENT(Footing)

namespace {

constexpr float kMaxLiftRatio = 0.35f; // share of the leg's length
constexpr float kMinLift = 0.005f;     // metres
// How quickly a foot approaches the height of the ground, as a rate per second. Smooths the edges between the
// ground's triangles.
constexpr float kLiftRate = 9;

Quaternion RotationBetween(Vector3 from, Vector3 to) {
    return {Normalized(from), Normalized(to)};
}

// Returns the position of the knee that keeps both lengths and bends to the same side as before.
Vector3 KneePosition(Vector3 hip, Vector3 knee, Vector3 hock, float upperLength, float lowerLength) {
    const float hockDistance = glm::distance(hip, hock);
    const Vector3 hockDirection = (hock - hip) / hockDistance,
                  kneeOffset = (knee - hip) - hockDirection * glm::dot(knee - hip, hockDirection);
    const float kneeDistance =
        (upperLength * upperLength + hockDistance * hockDistance - lowerLength * lowerLength) /
        (2 * hockDistance);
    return hip + hockDirection * kneeDistance +
           Normalized(kneeOffset) *
               std::sqrt(std::max(upperLength * upperLength - kneeDistance * kneeDistance, 0.0f));
}

} // namespace

void Footing::OnLateUpdate() {
    if (legs_.size() != feet.size()) {
        legs_.resize(feet.size());
        for (size_t i = 0; i < feet.size(); ++i) {
            Transform* joint = feet[i].Get();
            for (size_t k = 3; k-- > 0;) legs_[i].joints[k] = joint = joint->Parent();
        }
    }
    for (size_t i = 0; i < feet.size(); ++i) PlaceFoot(legs_[i], *feet[i]);
    Ref<HuntAITransform> animalView = Get<HuntAITransform>();
    if (!animalView || !animalView->parent || !animalView->parent->isDead() || !animalView->HeadPoint) return;
    Transform* joint = animalView->HeadPoint.Get();
    for (size_t k = 3; k-- > 0;) neck_.joints[k] = joint = joint->Parent();
    PlaceFoot(neck_, *animalView->HeadPoint);
}

void Footing::PlaceFoot(Leg& leg, const Transform& foot) {
    auto& [hip, knee, hock] = leg.joints;
    // While the game is paused, the animation doesn't reset the joints. They still have the rotations that
    // this function set in the last frame, so it restores the animation's pose first.
    const Rotations currentRotations{hip->LocalRotation(), knee->LocalRotation(), hock->LocalRotation()};
    if (currentRotations == leg.placedRotations)
        for (size_t i = 0; i < currentRotations.size(); ++i)
            leg.joints[i]->SetLocalRotation(leg.animatedRotations[i]);
    else
        leg.animatedRotations = currentRotations;

    const Vector3 footPosition = foot.Position(), bodyUp = transform->Up(),
                  footOffset = footPosition - transform->Position();
    const float basePlaneHeight =
        transform->Position().y - (bodyUp.x * footOffset.x + bodyUp.z * footOffset.z) / bodyUp.y;
    auto groundHit = Physics::Ray({footPosition.x, basePlaneHeight + 1, footPosition.z}, -kUp, 2,
                                  Layers::Mask({"Ground"}));
    const float targetLift = groundHit ? groundHit->point.y - basePlaneHeight : 0;
    leg.lift += (targetLift - leg.lift) * std::min(1.0f, kLiftRate * HitDeltaTime());

    const Vector3 hipPosition = hip->Position(), kneePosition = knee->Position(),
                  hockPosition = hock->Position();
    const float upperLength = glm::distance(hipPosition, kneePosition),
                lowerLength = glm::distance(kneePosition, hockPosition),
                legLength = upperLength + lowerLength;
    const float lift = std::clamp(leg.lift, -kMaxLiftRatio * legLength, kMaxLiftRatio * legLength);
    if (std::abs(lift) < kMinLift) return;
    const Vector3 hipToHock = hockPosition + kUp * lift - hipPosition;
    const float hockDistance =
        std::clamp(glm::length(hipToHock), std::abs(upperLength - lowerLength) * 1.01f, legLength * 0.999f);
    const Vector3 newHockPosition = hipPosition + Normalized(hipToHock) * hockDistance,
                  newKneePosition =
                      KneePosition(hipPosition, kneePosition, newHockPosition, upperLength, lowerLength);
    const Quaternion kneeRotation = knee->Rotation(), hockRotation = hock->Rotation();
    hip->SetRotation(RotationBetween(kneePosition - hipPosition, newKneePosition - hipPosition) *
                     hip->Rotation());
    knee->SetRotation(RotationBetween(hockPosition - kneePosition, newHockPosition - newKneePosition) *
                      kneeRotation);
    hock->SetRotation(hockRotation);
    leg.placedRotations = {hip->LocalRotation(), knee->LocalRotation(), hock->LocalRotation()};
}

} // namespace game
