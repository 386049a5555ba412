#include "engine/render/effects/Precipitation.h"

#include <cmath>

#include "engine/frame/Time.h"
#include "engine/render/DrawList.h"

namespace engine {

REGISTER_COMPONENT(Precipitation)

namespace {
constexpr float kNearest = 4, kFarthest = 30; // metres
constexpr float kOversize = 1.15f;            // size of the area with drops, relative to the picture

// Returns a random number from 0 to 1, which is the same in every frame. Each drop has several: for its size,
// its position and so on. `index` selects one.
float DropRandom(int drop, int index) {
    const float number = std::sin(static_cast<float>(drop * 7 + index) * 12.9898f) * 43758.5453f;
    return number - std::floor(number);
}
float Fraction(double number) {
    return static_cast<float>(number - std::floor(number));
}
} // namespace

Precipitation::Precipitation() {
    throwsShadow = false;
    auto water = std::make_shared<Material>("Unlit");
    water->blended = water->doubleSided = true;
    water->throwsShadow = false;
    materials = {water};
}

void Precipitation::Draw(DrawList& list) {
    const std::shared_ptr<Material> material = SharedMaterial();
    const Sight& sight = list.sight;
    if (!material || sight.ofSun || drops <= 0) return;
    const Vector3 ahead = glm::cross(sight.right, sight.up);
    // Half the height and width of the area with drops, one metre away from the camera.
    const float high = kOversize / (sight.toClip * Vector4(sight.up, 0)).y,
                wide = kOversize / (sight.toClip * Vector4(sight.right, 0)).x;
    // Shifts the drops when the camera turns, so that they stay in their place in the world.
    const float turned = std::atan2(ahead.x, ahead.z) / (2 * wide), raised = std::asin(ahead.y) / (2 * high);

    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    vertices.reserve(static_cast<size_t>(drops) * 4);
    indices.reserve(static_cast<size_t>(drops) * 6);
    for (int drop = 0; drop < drops; ++drop) {
        const float near = DropRandom(drop, 1), size = 0.55f + 0.45f * near;
        const double fallen = Time::time * speed * size / kOversize + DropRandom(drop, 2);
        const float up = Fraction(-fallen - raised) * 2 - 1;
        const double swing = sway * std::sin(Time::time + 6.3 * near);
        const float aside =
            Fraction(DropRandom(drop, 3) + (slant * fallen + swing) * high / wide - turned) * 2 - 1;
        const float away = kFarthest - (kFarthest - kNearest) * near;
        const Vector3 at = sight.eye + (ahead + sight.right * aside * wide + sight.up * up * high) * away;
        const Vector3 along = (sight.up - sight.right * slant) * (length * size * high * away),
                      across = sight.right * (width * size * high * away);
        const Color tint{color.r, color.g, color.b, color.a * size};
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const Vector3& corner : {along, across, -along, -across})
            vertices.emplace_back(at + corner, kUp, tint, Vector2(0));
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *material, Matrix4(1), kNearest);
}

} // namespace engine
