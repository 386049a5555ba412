#include "engine/render/land/Flock.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/render/DrawList.h"
#include "engine/scene/World.h"

namespace engine {

REGISTER_COMPONENT(Flock)

namespace {
constexpr float kSoundSpeed = 340;                           // metres per second
constexpr float kFrightSeconds = 12;                         // how long a noise frightens the birds
constexpr float kFearRiseSeconds = 5, kFearFallSeconds = 20; // from 0 to 1, and back
constexpr float kFleeDistance = 75, kFleeHeight = 30; // metres that a frightened bird flies away and up

// Returns a random number from 0 to 1, which is the same in every frame. Each bird has several: for its
// height, its speed and so on. `valueIndex` selects one.
float BirdRandom(int bird, int valueIndex) {
    float number = std::sin(static_cast<float>(bird * 7 + valueIndex) * 12.9898f) * 43758.5453f;
    return number - std::floor(number);
}

float SmoothStep(float from, float to, float value) {
    float fraction = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return fraction * fraction * (3 - 2 * fraction);
}
} // namespace

Flock::Flock() {
    throwsShadow = false;
    auto birdMaterial = std::make_shared<Material>("Unlit");
    birdMaterial->doubleSided = true;
    materials = {birdMaterial};
}

void Flock::Startle(Vector3 noisePosition) {
    for (const Ref<Flock>& flock : World::Current().FindAll<Flock>()) {
        Vector3 fromSound = flock->transform->Position() - noisePosition;
        flock->startleTime_ = Time::time + glm::length(fromSound) / kSoundSpeed;
        if (flock->fear_ == 0) flock->fleeDirection_ = Normalized({fromSound.x, 0, fromSound.z});
    }
}

void Flock::OnLateUpdate() {
    double secondsSinceStartle = Time::time - startleTime_;
    bool isFleeing = secondsSinceStartle >= 0 && secondsSinceStartle < kFrightSeconds;
    fear_ = std::clamp(fear_ + Time::dt / (isFleeing ? kFearRiseSeconds : -kFearFallSeconds), 0.0f, 1.0f);
    circledAngle_ += Time::dt * speed / std::max(radius, 1.0f);
}

Vector3 Flock::BirdPosition(int bird, float angleAhead) const {
    float circleRadius = radius * (0.55f + 0.6f * BirdRandom(bird, 1));
    double angle =
        circledAngle_ * (0.85f + 0.3f * BirdRandom(bird, 2)) + BirdRandom(bird, 3) * 6.2832f + angleAhead;
    Vector3 offset(std::cos(angle) * circleRadius,
                   radius * 0.25f * (BirdRandom(bird, 4) - 0.5f + 0.3f * std::sin(angle * 0.7)),
                   std::sin(angle) * circleRadius);
    // Each flees in a direction of its own, and none towards the noise.
    float sideAngle = (BirdRandom(bird, 5) - 0.5f) * 3.1f;
    Vector3 birdFleeDirection = fleeDirection_ * std::cos(sideAngle) +
                                Vector3(fleeDirection_.z, 0, -fleeDirection_.x) * std::sin(sideAngle);
    return transform->Position() + offset +
           (birdFleeDirection * kFleeDistance + kUp * kFleeHeight * (0.5f + BirdRandom(bird, 6))) *
               SmoothStep(0, 1, fear_);
}

Bounds Flock::WorldBounds() const {
    Bounds bounds{BirdPosition(0), BirdPosition(0)};
    for (int bird = 1; bird < birds; ++bird) bounds.Add(BirdPosition(bird));
    return {bounds.min - wingspan, bounds.max + wingspan};
}

void Flock::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!material || list.sight.ofSun || birds <= 0) return;
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    float halfWingspan = wingspan / 2;
    auto oscillation = [](double speed, float phase) {
        return static_cast<float>(std::sin(Time::time * speed + phase));
    };
    for (int bird = 0; bird < birds; ++bird) {
        Vector3 position = BirdPosition(bird), forward = Normalized(BirdPosition(bird, 0.05f) - position);
        // Leans into the curve, so that its wings can be seen from the ground.
        Vector3 toCentre = Normalized(glm::cross(forward, kUp)), up = Normalized(kUp + toCentre * 0.6f);
        Vector3 right = Normalized(glm::cross(up, forward));
        // Beats its wings a few times, then glides with its wings slightly raised. In fear, never glides.
        float beatStrength =
            std::max(SmoothStep(0.1f, 0.5f, oscillation(0.6, BirdRandom(bird, 7) * 6)), fear_);
        float wingLift = 0.2f + beatStrength * 0.75f * oscillation(9 + BirdRandom(bird, 8) * 2, 0);
        auto firstVertex = static_cast<uint32_t>(vertices.size());
        auto addCorner = [&](Vector3 offset) {
            vertices.emplace_back(position +
                                      (right * offset.x + up * offset.y + forward * offset.z) * halfWingspan,
                                  kUp, color, Vector2(0));
        };
        addCorner({0, 0, 0.4f});
        addCorner({0, 0, -0.5f});
        for (float side : {-1.0f, 1.0f}) {
            addCorner({side * 0.5f, wingLift * 0.45f, 0.3f});
            addCorner({side * 0.45f, wingLift * 0.4f, -0.14f});
            addCorner({side, wingLift * 0.75f, -0.12f});
        }
        for (uint32_t corner : {0, 2, 3, 0, 3, 1, 2, 4, 3, 0, 5, 6, 0, 6, 1, 5, 7, 6})
            indices.push_back(firstVertex + corner);
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *material, Matrix4(1),
             glm::distance(transform->Position(), list.sight.eye));
}

} // namespace engine
