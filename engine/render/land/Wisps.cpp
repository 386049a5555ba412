#include "engine/render/land/Wisps.h"

#include <cmath>
#include <random>

#include "engine/render/DrawList.h"
#include "engine/render/Environment.h"

namespace engine {

REGISTER_COMPONENT(Wisps)

Wisps::Wisps() {
    throwsShadow = false;
    auto hazeMaterial = std::make_shared<Material>("Sky"); // drawn around the camera, behind everything else
    hazeMaterial->order = 1;                               // in front of the sky itself
    materials = {hazeMaterial};
}

void Wisps::BuildStrokes() {
    buffers_ = std::make_unique<MeshBuffers>();
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    std::minstd_rand random; // not seeded: the same sky each time
    auto randomBetween = [&random](float min, float max) {
        return min + (max - min) * static_cast<float>(random() % 10000) / 10000;
    };
    constexpr Vector2 kStrokeCorners[] = {{-1, 0},   {-0.4f, 0.8f}, {0.5f, 1},
                                          {1, 0.1f}, {0.3f, -0.7f}, {-0.5f, -0.9f}};
    for (int i = 0; i < count; ++i) {
        const float azimuth = randomBetween(-110, 110), elevation = randomBetween(1, highest);
        // In degrees. A scope sees about 3.
        const Vector2 halfSize(randomBetween(0.06f, 0.34f), randomBetween(0.01f, 0.032f));
        const float slant = randomBetween(-0.05f, 0.05f);
        // The pale ones are visible against a dark sky, the others against a bright one.
        Color color = i % 2 ? Color(1, 1, 1, 1) : Color(0.5f, 0.56f, 0.66f, 1);
        color.a = randomBetween(0.5f, 1);
        const auto firstVertex = static_cast<uint32_t>(vertices.size());
        for (const Vector2 corner : kStrokeCorners) {
            const Vector2 offset = corner * halfSize;
            const Vector3 direction =
                FromEuler({-elevation - offset.y - slant * offset.x, azimuth + offset.x, 0}) * kForward;
            constexpr float kDrift = 0.5f; // relative to the clouds' movement
            vertices.emplace_back(direction * 1000.0f, kUp, color, Vector2(0), kDrift);
        }
        for (uint32_t corner = 2; corner < std::size(kStrokeCorners); ++corner)
            for (uint32_t index : {0u, corner - 1, corner}) indices.push_back(firstVertex + index);
    }
    buffers_->buffer.SetVertices(vertices.data(), vertices.size());
    buffers_->buffer.SetIndices(indices.data(), indices.size());
    strokeIndexCount_ = static_cast<uint32_t>(indices.size());
}

void Wisps::Draw(DrawList& list) {
    if (list.sight.ofSun) return;
    // Builds them in the first frame, while the ground is loading. Later, that would delay a frame.
    if (!buffers_ || !buffers_->buffer.Exists()) BuildStrokes();
    if (!list.sight.magnified) return;
    const Color& skyLight = Environment::Current()->sky; // the strokes are fainter at night
    SharedMaterial()->SetTint({1, 1, 1, 0.75f * (skyLight.r + skyLight.g + skyLight.b) / 3});
    list.Add(buffers_->buffer, 0, strokeIndexCount_, *SharedMaterial(), Matrix4(1), 0);
}

} // namespace engine
