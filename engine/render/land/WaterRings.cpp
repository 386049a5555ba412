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
constexpr float kPause = 0.9f; // seconds between two rings of an animal that stands still
constexpr float kStep = 0.9f;  // distance that it swims between two rings, relative to a new ring's radius
constexpr int kCorners = 28;
constexpr float kStrength = 0.5f; // alpha of a new ring
} // namespace

WaterRings::WaterRings() {
    throwsShadow = false;
    auto light = std::make_shared<Material>("Unlit");
    light->blended = light->doubleSided = light->onSurface = true;
    light->order = 1; // after the water, which is blended as well
    materials = {light};
}

void WaterRings::OnLateUpdate() {
    for (Ring& ring : rings_) ring.age += Time::dt;
    std::erase_if(rings_, [this](const Ring& ring) { return ring.age >= seconds; });
    for (const Renderer* renderer : Painter::Current().Renderers())
        if (renderer->Moves() && renderer->WasSeen()) AddRings(*renderer);
}

void WaterRings::AddRings(const Renderer& swimmer) {
    const Ref<MeshRenderer> water = Get<MeshRenderer>();
    if (!water) return;
    const Bounds body = swimmer.WorldBounds();
    const std::optional<float> level = HeightAt(*water, body.Centre());
    if (!level || body.min.y > *level || body.max.y < *level) return;
    const Vector3 at(body.Centre().x, *level, body.Centre().z);
    const float wide = std::min(body.Size().x, body.Size().z) * 0.4f;
    auto last =
        std::find_if(rings_.rbegin(), rings_.rend(), [&](const Ring& ring) { return ring.from == &swimmer; });
    if (last != rings_.rend() && last->age < kPause && glm::distance(last->at, at) < kStep * wide) return;
    rings_.push_back({&swimmer, at, wide, 0});
}

Bounds WaterRings::WorldBounds() const {
    if (rings_.empty()) return {transform->Position(), transform->Position()};
    Bounds bounds{rings_[0].at, rings_[0].at};
    for (const Ring& ring : rings_) {
        const Vector3 reach(Reach(ring), 0, Reach(ring));
        bounds.Add({ring.at - reach, ring.at + reach});
    }
    return bounds;
}

// Draws each ring as a bright crest with a dark trough behind it.
void WaterRings::Draw(DrawList& list) {
    if (rings_.empty() || list.sight.ofSun) return;
    const Environment& air = *Environment::Current();
    const Vector4 horizon = air.painted.bands[1];
    const Color bright =
        horizon.w > 0 ? Lerp({horizon.x, horizon.y, horizon.z, 1}, {1, 1, 1, 1}, 0.3f) : air.water;
    const Color dark{bright.r * 0.35f, bright.g * 0.35f, bright.b * 0.4f, 1};

    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    for (const Ring& ring : rings_) {
        const float left = 1 - ring.age / seconds, strength = kStrength * left * std::min(ring.age * 4, 1.0f);
        const float crest = Reach(ring), thick = 0.05f + 0.06f * ring.age;
        const std::pair<float, Color> lines[] = {{crest + thick, {bright.r, bright.g, bright.b, 0}},
                                                 {crest, {bright.r, bright.g, bright.b, strength}},
                                                 {crest - thick, {dark.r, dark.g, dark.b, strength * 0.6f}},
                                                 {crest - 2 * thick, {dark.r, dark.g, dark.b, 0}}};
        const auto first = static_cast<uint32_t>(vertices.size());
        for (int corner = 0; corner < kCorners; ++corner) {
            const float a = 6.2831853f * static_cast<float>(corner) / kCorners;
            for (const auto& [radius, color] : lines)
                vertices.emplace_back(ring.at + Vector3(std::sin(a), 0, std::cos(a)) * std::max(radius, 0.0f),
                                      kUp, color, Vector2(0));
            const uint32_t here = first + static_cast<uint32_t>(corner) * 4,
                           next = first + static_cast<uint32_t>((corner + 1) % kCorners) * 4;
            for (uint32_t line = 0; line < 3; ++line)
                for (uint32_t index : {here + line, next + line, next + line + 1, here + line,
                                       next + line + 1, here + line + 1})
                    indices.push_back(index);
        }
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *SharedMaterial(), Matrix4(1),
             glm::distance(WorldBounds().Centre(), list.sight.eye));
}

} // namespace engine
