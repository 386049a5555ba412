#include "engine/render/effects/Precipitation.h"

#include <cmath>

#include "engine/frame/Time.h"
#include "engine/render/DrawList.h"

namespace engine {

REGISTER_COMPONENT(Precipitation)

namespace {
constexpr float kMinDropDistance = 4, kMaxDropDistance = 30; // metres
constexpr float kOversize = 1.15f; // size of the area with drops, relative to the picture

// Returns a random number from 0 to 1, which is the same in every frame. Each drop has several: for its size,
// its position and so on. `valueIndex` selects one.
float DropRandom(int drop, int valueIndex) {
    const float number = std::sin(static_cast<float>(drop * 7 + valueIndex) * 12.9898f) * 43758.5453f;
    return number - std::floor(number);
}
float FractionalPart(double number) {
    return static_cast<float>(number - std::floor(number));
}
} // namespace

Precipitation::Precipitation() {
    throwsShadow = false;
    auto dropMaterial = std::make_shared<Material>("Unlit");
    dropMaterial->blended = dropMaterial->doubleSided = true;
    dropMaterial->throwsShadow = false;
    materials = {dropMaterial};
}

void Precipitation::Draw(DrawList& list) {
    const std::shared_ptr<Material> material = SharedMaterial();
    const Sight& sight = list.sight;
    if (!material || sight.ofSun || drops <= 0) return;
    const Vector3 forward = glm::cross(sight.right, sight.up);
    // Half the height and width of the area with drops, one metre away from the camera.
    const float halfHeight = kOversize / (sight.toClip * Vector4(sight.up, 0)).y,
                halfWidth = kOversize / (sight.toClip * Vector4(sight.right, 0)).x;
    // Shifts the drops when the camera turns, so that they stay in their place in the world.
    const float xShift = std::atan2(forward.x, forward.z) / (2 * halfWidth),
                yShift = std::asin(forward.y) / (2 * halfHeight);

    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    vertices.reserve(static_cast<size_t>(drops) * 4);
    indices.reserve(static_cast<size_t>(drops) * 6);
    for (int drop = 0; drop < drops; ++drop) {
        const float nearness = DropRandom(drop, 1), dropScale = 0.55f + 0.45f * nearness;
        const double fallDistance = Time::time * speed * dropScale / kOversize + DropRandom(drop, 2);
        const float y = FractionalPart(-fallDistance - yShift) * 2 - 1;
        const double swayOffset = sway * std::sin(Time::time + 6.3 * nearness);
        const float x =
            FractionalPart(DropRandom(drop, 3) +
                           (slant * fallDistance + swayOffset) * halfHeight / halfWidth - xShift) *
                2 -
            1;
        const float distance = kMaxDropDistance - (kMaxDropDistance - kMinDropDistance) * nearness;
        const Vector3 centre =
            sight.eye + (forward + sight.right * x * halfWidth + sight.up * y * halfHeight) * distance;
        const Vector3 halfLengthAxis =
                          (sight.up - sight.right * slant) * (length * dropScale * halfHeight * distance),
                      halfWidthAxis = sight.right * (width * dropScale * halfHeight * distance);
        const Color tint{color.r, color.g, color.b, color.a * dropScale};
        const auto firstVertex = static_cast<uint32_t>(vertices.size());
        for (const Vector3& cornerOffset : {halfLengthAxis, halfWidthAxis, -halfLengthAxis, -halfWidthAxis})
            vertices.emplace_back(centre + cornerOffset, kUp, tint, Vector2(0));
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(firstVertex + corner);
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *material, Matrix4(1),
             kMinDropDistance);
}

} // namespace engine
