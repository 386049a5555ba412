#include "engine/render/land/WaterRings.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/render/DrawList.h"
#include "engine/render/Environment.h"
#include "engine/render/Painter.h"
#include "engine/render/land/StillWater.h"

namespace engine {

REGISTER_COMPONENT(WaterRings)

namespace {
constexpr float kRingInterval = 0.9f; // seconds between two rings of an animal that stands still
constexpr float kRingSpacing = 0.9f;  // distance between two rings, relative to a new ring's radius
constexpr int kRingCorners = 28;
constexpr float kNewRingAlpha = 0.5f;
} // namespace

WaterRings::WaterRings() {
    throwsShadow = false;
    auto ringMaterial = std::make_shared<Material>("Unlit");
    ringMaterial->blended = ringMaterial->doubleSided = ringMaterial->onSurface = true;
    ringMaterial->order = 1; // after the water, which is blended as well
    materials = {ringMaterial};
}

void WaterRings::OnLateUpdate() {
    for (Ring& ring : rings_) ring.age += Time::dt;
    std::erase_if(rings_, [this](const Ring& ring) { return ring.age >= seconds; });
    for (const Renderer* renderer : Painter::Current().Renderers())
        if (renderer->Moves() && renderer->WasSeen()) AddRingIfDue(*renderer);
}

void WaterRings::AddRingIfDue(const Renderer& swimmer) {
    const Ref<MeshRenderer> water = Get<MeshRenderer>();
    if (!water) return;
    const Bounds bodyBounds = swimmer.WorldBounds();
    const std::optional<float> waterLevel = HeightAt(*water, bodyBounds.Centre());
    if (!waterLevel || bodyBounds.min.y > *waterLevel || bodyBounds.max.y < *waterLevel) return;
    const Vector3 centre(bodyBounds.Centre().x, *waterLevel, bodyBounds.Centre().z);
    const float initialRadius = std::min(bodyBounds.Size().x, bodyBounds.Size().z) * 0.4f;
    auto lastRing = std::find_if(rings_.rbegin(), rings_.rend(),
                                 [&](const Ring& ring) { return ring.swimmer == &swimmer; });
    if (lastRing != rings_.rend() && lastRing->age < kRingInterval &&
        glm::distance(lastRing->centre, centre) < kRingSpacing * initialRadius)
        return;
    rings_.push_back({&swimmer, centre, initialRadius, 0});
}

Bounds WaterRings::WorldBounds() const {
    if (rings_.empty()) return {transform->Position(), transform->Position()};
    Bounds bounds{rings_[0].centre, rings_[0].centre};
    for (const Ring& ring : rings_) {
        const Vector3 extent(RadiusOf(ring), 0, RadiusOf(ring));
        bounds.Add({ring.centre - extent, ring.centre + extent});
    }
    return bounds;
}

// Draws each ring as a bright crest with a dark trough behind it.
void WaterRings::Draw(DrawList& list) {
    if (rings_.empty() || list.sight.ofSun) return;
    const Environment& environment = *Environment::Current();
    const Vector4 horizonColor = environment.paintedSky.bands[1];
    const Color brightColor =
        horizonColor.w > 0 ? Lerp({horizonColor.x, horizonColor.y, horizonColor.z, 1}, {1, 1, 1, 1}, 0.3f)
                           : environment.water;
    const Color darkColor{brightColor.r * 0.35f, brightColor.g * 0.35f, brightColor.b * 0.4f, 1};

    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    for (const Ring& ring : rings_) {
        const float remainingFraction = 1 - ring.age / seconds,
                    alpha = kNewRingAlpha * remainingFraction * std::min(ring.age * 4, 1.0f);
        const float crestRadius = RadiusOf(ring), thickness = 0.05f + 0.06f * ring.age;
        const std::pair<float, Color> circles[] = {
            {crestRadius + thickness, {brightColor.r, brightColor.g, brightColor.b, 0}},
            {crestRadius, {brightColor.r, brightColor.g, brightColor.b, alpha}},
            {crestRadius - thickness, {darkColor.r, darkColor.g, darkColor.b, alpha * 0.6f}},
            {crestRadius - 2 * thickness, {darkColor.r, darkColor.g, darkColor.b, 0}}};
        const auto firstVertex = static_cast<uint32_t>(vertices.size());
        for (int corner = 0; corner < kRingCorners; ++corner) {
            const float angle = 6.2831853f * static_cast<float>(corner) / kRingCorners;
            for (const auto& [radius, color] : circles)
                vertices.emplace_back(ring.centre + Vector3(std::sin(angle), 0, std::cos(angle)) *
                                                        std::max(radius, 0.0f),
                                      kUp, color, Vector2(0));
            const uint32_t cornerVertex = firstVertex + static_cast<uint32_t>(corner) * 4,
                           nextCornerVertex =
                               firstVertex + static_cast<uint32_t>((corner + 1) % kRingCorners) * 4;
            for (uint32_t band = 0; band < 3; ++band)
                for (uint32_t index :
                     {cornerVertex + band, nextCornerVertex + band, nextCornerVertex + band + 1,
                      cornerVertex + band, nextCornerVertex + band + 1, cornerVertex + band + 1})
                    indices.push_back(index);
        }
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *SharedMaterial(), Matrix4(1),
             glm::distance(WorldBounds().Centre(), list.sight.eye));
}

} // namespace engine
