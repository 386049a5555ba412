#include "engine/render/land/Flock.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/render/DrawList.h"
#include "engine/scene/World.h"

namespace engine {

REGISTER_COMPONENT(Flock)

namespace {
constexpr float kSound = 340;                                  // metres per second
constexpr float kFrightened = 12, kToFlee = 5, kToReturn = 20; // seconds
constexpr float kFlight = 75, kClimb = 30; // metres that a frightened bird flies away and up

// Returns a random number from 0 to 1, which is the same in every frame. Each bird has several: for its
// height, its speed and so on. `index` selects one.
float BirdRandom(int bird, int index) {
    float number = std::sin(static_cast<float>(bird * 7 + index) * 12.9898f) * 43758.5453f;
    return number - std::floor(number);
}

float Smooth(float from, float to, float at) {
    float part = std::clamp((at - from) / (to - from), 0.0f, 1.0f);
    return part * part * (3 - 2 * part);
}
} // namespace

Flock::Flock() {
    throwsShadow = false;
    auto feathers = std::make_shared<Material>("Unlit");
    feathers->doubleSided = true;
    materials = {feathers};
}

void Flock::Startle(Vector3 from) {
    for (const Ref<Flock>& flock : World::Current().FindAll<Flock>()) {
        Vector3 fromSound = flock->transform->Position() - from;
        flock->startledAt_ = Time::time + glm::length(fromSound) / kSound;
        if (flock->fear_ == 0) flock->away_ = Normalized({fromSound.x, 0, fromSound.z});
    }
}

void Flock::OnLateUpdate() {
    double since = Time::time - startledAt_;
    bool flees = since >= 0 && since < kFrightened;
    fear_ = std::clamp(fear_ + Time::dt / (flees ? kToFlee : -kToReturn), 0.0f, 1.0f);
    turned_ += Time::dt * speed / std::max(radius, 1.0f);
}

Vector3 Flock::PlaceOf(int bird, float ahead) const {
    float wide = radius * (0.55f + 0.6f * BirdRandom(bird, 1));
    double a = turned_ * (0.85f + 0.3f * BirdRandom(bird, 2)) + BirdRandom(bird, 3) * 6.2832f + ahead;
    Vector3 at(std::cos(a) * wide, radius * 0.25f * (BirdRandom(bird, 4) - 0.5f + 0.3f * std::sin(a * 0.7)),
               std::sin(a) * wide);
    // Each flees in a direction of its own, and none towards the noise.
    float side = (BirdRandom(bird, 5) - 0.5f) * 3.1f;
    Vector3 flight = away_ * std::cos(side) + Vector3(away_.z, 0, -away_.x) * std::sin(side);
    return transform->Position() + at +
           (flight * kFlight + kUp * kClimb * (0.5f + BirdRandom(bird, 6))) * Smooth(0, 1, fear_);
}

Bounds Flock::WorldBounds() const {
    Bounds bounds{PlaceOf(0), PlaceOf(0)};
    for (int bird = 1; bird < birds; ++bird) bounds.Add(PlaceOf(bird));
    return {bounds.min - wingspan, bounds.max + wingspan};
}

void Flock::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!material || list.sight.ofSun || birds <= 0) return;
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    float half = wingspan / 2;
    auto swing = [](double speed, float from) {
        return static_cast<float>(std::sin(Time::time * speed + from));
    };
    for (int bird = 0; bird < birds; ++bird) {
        Vector3 at = PlaceOf(bird), ahead = Normalized(PlaceOf(bird, 0.05f) - at);
        // Leans into the curve, so that its wings can be seen from the ground.
        Vector3 centre = Normalized(glm::cross(ahead, kUp)), up = Normalized(kUp + centre * 0.6f);
        Vector3 right = Normalized(glm::cross(up, ahead));
        // Beats its wings a few times, then glides with its wings slightly raised. In fear, never glides.
        float beats = std::max(Smooth(0.1f, 0.5f, swing(0.6, BirdRandom(bird, 7) * 6)), fear_);
        float lift = 0.2f + beats * 0.75f * swing(9 + BirdRandom(bird, 8) * 2, 0);
        auto first = static_cast<uint32_t>(vertices.size());
        auto corner = [&](Vector3 from) {
            vertices.emplace_back(at + (right * from.x + up * from.y + ahead * from.z) * half, kUp, color,
                                  Vector2(0));
        };
        corner({0, 0, 0.4f});
        corner({0, 0, -0.5f});
        for (float wing : {-1.0f, 1.0f}) {
            corner({wing * 0.5f, lift * 0.45f, 0.3f});
            corner({wing * 0.45f, lift * 0.4f, -0.14f});
            corner({wing, lift * 0.75f, -0.12f});
        }
        for (uint32_t of : {0, 2, 3, 0, 3, 1, 2, 4, 3, 0, 5, 6, 0, 6, 1, 5, 7, 6})
            indices.push_back(first + of);
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *material, Matrix4(1),
             glm::distance(transform->Position(), list.sight.eye));
}

} // namespace engine
