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

constexpr float kMaxLift = 0.35f;  // share of the leg's length
constexpr float kMinLift = 0.005f; // metres
// How quickly a foot approaches the height of the ground, as a rate per second. Smooths the edges between the
// ground's triangles.
constexpr float kSmoothing = 9;

Quaternion Turn(Vector3 from, Vector3 to) {
    return {Normalized(from), Normalized(to)};
}

// Returns the position of the knee that keeps both lengths and bends to the same side as before.
Vector3 Knee(Vector3 hip, Vector3 knee, Vector3 hock, float upper, float lower) {
    const float reach = glm::distance(hip, hock);
    const Vector3 down = (hock - hip) / reach, side = (knee - hip) - down * glm::dot(knee - hip, down);
    const float along = (upper * upper + reach * reach - lower * lower) / (2 * reach);
    return hip + down * along + Normalized(side) * std::sqrt(std::max(upper * upper - along * along, 0.0f));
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
    Ref<HuntAITransform> view = Get<HuntAITransform>();
    if (!view || !view->parent || !view->parent->isDead() || !view->HeadPoint) return;
    Transform* joint = view->HeadPoint.Get();
    for (size_t k = 3; k-- > 0;) neck_.joints[k] = joint = joint->Parent();
    PlaceFoot(neck_, *view->HeadPoint);
}

void Footing::PlaceFoot(Leg& leg, const Transform& foot) {
    auto& [hip, knee, hock] = leg.joints;
    // While the game is paused, the animation doesn't reset the joints. They still have the rotations that
    // this function set in the last frame, so it restores the animation's pose first.
    const Turns now{hip->LocalRotation(), knee->LocalRotation(), hock->LocalRotation()};
    if (now == leg.stretched)
        for (size_t i = 0; i < now.size(); ++i) leg.joints[i]->SetLocalRotation(leg.posed[i]);
    else
        leg.posed = now;

    const Vector3 toe = foot.Position(), up = transform->Up(), aside = toe - transform->Position();
    const float level = transform->Position().y - (up.x * aside.x + up.z * aside.z) / up.y;
    auto land = Physics::Ray({toe.x, level + 1, toe.z}, -kUp, 2, Layers::Mask({"Ground"}));
    const float wanted = land ? land->point.y - level : 0;
    leg.lift += (wanted - leg.lift) * std::min(1.0f, kSmoothing * HitDeltaTime());

    const Vector3 hipAt = hip->Position(), kneeAt = knee->Position(), hockAt = hock->Position();
    const float upper = glm::distance(hipAt, kneeAt), lower = glm::distance(kneeAt, hockAt),
                length = upper + lower;
    const float lift = std::clamp(leg.lift, -kMaxLift * length, kMaxLift * length);
    if (std::abs(lift) < kMinLift) return;
    const Vector3 toHock = hockAt + kUp * lift - hipAt;
    const float reach = std::clamp(glm::length(toHock), std::abs(upper - lower) * 1.01f, length * 0.999f);
    const Vector3 newHockAt = hipAt + Normalized(toHock) * reach,
                  newKneeAt = Knee(hipAt, kneeAt, newHockAt, upper, lower);
    const Quaternion kneeTurn = knee->Rotation(), hockTurn = hock->Rotation();
    hip->SetRotation(Turn(kneeAt - hipAt, newKneeAt - hipAt) * hip->Rotation());
    knee->SetRotation(Turn(hockAt - kneeAt, newHockAt - newKneeAt) * kneeTurn);
    hock->SetRotation(hockTurn);
    leg.stretched = {hip->LocalRotation(), knee->LocalRotation(), hock->LocalRotation()};
}

} // namespace game
