#include "engine/render/land/Wisps.h"

#include <cmath>
#include <random>

#include "engine/render/DrawList.h"
#include "engine/render/Environment.h"

namespace engine {

REGISTER_COMPONENT(Wisps)

Wisps::Wisps() {
    throwsShadow = false;
    auto haze = std::make_shared<Material>("Sky"); // drawn around the camera, behind everything else
    haze->order = 1;                               // in front of the sky itself
    materials = {haze};
}

void Wisps::Build() {
    buffers_ = std::make_unique<MeshBuffers>();
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    std::minstd_rand dice; // not seeded: the same sky each time
    auto chance = [&dice](float low, float high) {
        return low + (high - low) * static_cast<float>(dice() % 10000) / 10000;
    };
    constexpr Vector2 kStroke[] = {{-1, 0},   {-0.4f, 0.8f}, {0.5f, 1},
                                   {1, 0.1f}, {0.3f, -0.7f}, {-0.5f, -0.9f}};
    for (int i = 0; i < count; ++i) {
        const float around = chance(-110, 110), up = chance(1, highest);
        const Vector2 half(chance(0.06f, 0.34f), chance(0.01f, 0.032f)); // degrees; a scope sees about 3
        const float slant = chance(-0.05f, 0.05f);
        // The pale ones are visible against a dark sky, the others against a bright one.
        Color color = i % 2 ? Color(1, 1, 1, 1) : Color(0.5f, 0.56f, 0.66f, 1);
        color.a = chance(0.5f, 1);
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const Vector2 corner : kStroke) {
            const Vector2 at = corner * half;
            const Vector3 direction = FromEuler({-up - at.y - slant * at.x, around + at.x, 0}) * kForward;
            constexpr float kDrift = 0.5f; // relative to the clouds' movement
            vertices.emplace_back(direction * 1000.0f, kUp, color, Vector2(0), kDrift);
        }
        for (uint32_t corner = 2; corner < std::size(kStroke); ++corner)
            for (uint32_t of : {0u, corner - 1, corner}) indices.push_back(first + of);
    }
    buffers_->buffer.SetVertices(vertices.data(), vertices.size());
    buffers_->buffer.SetIndices(indices.data(), indices.size());
    corners_ = static_cast<uint32_t>(indices.size());
}

void Wisps::Draw(DrawList& list) {
    if (list.sight.ofSun) return;
    // Builds them in the first frame, while the ground is loading. Later, that would delay a frame.
    if (!buffers_ || !buffers_->buffer.Exists()) Build();
    if (!list.sight.magnified) return;
    const Color& light = Environment::Current()->sky; // the strokes are fainter at night
    SharedMaterial()->SetTint({1, 1, 1, 0.75f * (light.r + light.g + light.b) / 3});
    list.Add(buffers_->buffer, 0, corners_, *SharedMaterial(), Matrix4(1), 0);
}

} // namespace engine
