#include "engine/render/land/PaintedSky.h"

#include <cmath>

#include "engine/render/models/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {
// The halo around the disc is the first group of triangles whose alpha is lower than this.
constexpr float kMaxHaloAlpha = 0.3f;

// Returns whether a ray from the centre of the sky in this direction hits the triangle.
bool HitsTriangle(Vector3 direction, Vector3 a, Vector3 b, Vector3 c) {
    bool isPositive = glm::dot(direction, glm::cross(a, b)) >= 0;
    return isPositive == (glm::dot(direction, glm::cross(b, c)) >= 0) &&
           isPositive == (glm::dot(direction, glm::cross(c, a)) >= 0) && glm::dot(direction, a + b + c) > 0;
}
} // namespace

PaintedSky::PaintedSky(SceneObject& sky) {
    Ref<MeshRenderer> renderer = sky.Get<MeshRenderer>();
    if (!renderer || !renderer->mesh || renderer->mesh->colors.size() != renderer->mesh->positions.size())
        return;
    const Mesh& mesh = *renderer->mesh;
    Vector3 directionSum(0), colorSum(0);
    float haloTriangleCount = 0;
    // Whether the triangles of the halo have ended. Faint ones further on in the mesh are northern lights or
    // reflections.
    bool isHaloOver = false;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        Vector3 a = mesh.positions[mesh.indices[i]], b = mesh.positions[mesh.indices[i + 1]],
                c = mesh.positions[mesh.indices[i + 2]];
        Color triangleColor = mesh.colors[mesh.indices[i]];
        isHaloOver |= haloTriangleCount > 0 && triangleColor.a >= kMaxHaloAlpha;
        if (triangleColor.a < kMaxHaloAlpha && !isHaloOver) {
            directionSum += Normalized(a + b + c);
            colorSum += Vector3(triangleColor.r, triangleColor.g, triangleColor.b);
            ++haloTriangleCount;
        }
        if (triangleColor.a < 1) continue;
        for (size_t band = 0; band < bands.size(); ++band) {
            float elevation = glm::radians((static_cast<float>(band) + 0.5f) * 2.5f);
            // Only the first triangle counts. The disc and the stars come later in the mesh.
            if (bands[band].w == 0 && HitsTriangle({0, std::sin(elevation), std::cos(elevation)}, a, b, c))
                bands[band] = {triangleColor.r, triangleColor.g, triangleColor.b, 1};
        }
    }
    if (haloTriangleCount == 0) return;
    toDisc = sky.transform->Rotation() * Normalized(directionSum);
    glow = colorSum / haloTriangleCount;
}

} // namespace engine
