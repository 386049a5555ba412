#include "engine/render/land/StillWater.h"

#include "engine/render/DrawList.h"
#include "engine/render/Painter.h"

namespace engine {

REGISTER_COMPONENT(StillWater)

std::optional<float> HeightAt(const MeshRenderer& surface, Vector3 point) {
    const Bounds bounds = surface.WorldBounds();
    if (!surface.mesh || point.x < bounds.min.x || point.x > bounds.max.x || point.z < bounds.min.z ||
        point.z > bounds.max.z)
        return {};
    const Mesh& mesh = *surface.mesh;
    const Vector3 localPoint = surface.transform->InverseTransformPoint(point);
    auto signedArea = [&](Vector3 from, Vector3 to) {
        return (to.x - from.x) * (localPoint.z - from.z) - (to.z - from.z) * (localPoint.x - from.x);
    };
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const Vector3 a = mesh.positions[mesh.indices[i]], b = mesh.positions[mesh.indices[i + 1]],
                      c = mesh.positions[mesh.indices[i + 2]];
        const float weightC = signedArea(a, b), weightA = signedArea(b, c), weightB = signedArea(c, a),
                    weightSum = weightA + weightB + weightC;
        if (weightSum == 0 || weightA * weightSum < 0 || weightB * weightSum < 0 || weightC * weightSum < 0)
            continue;
        return surface.transform
            ->TransformPoint(
                {localPoint.x, (a.y * weightA + b.y * weightB + c.y * weightC) / weightSum, localPoint.z})
            .y;
    }
    return {};
}

void StillWater::OnEnabled() {
    water_ = Get<MeshRenderer>();
    Painter::Current().Add(this);
}
void StillWater::OnDisabled() {
    Painter::Current().Remove(this);
}

bool StillWater::IsSeen(const Sight& sight) const {
    return water_ && water_->object->IsOnOneOf(sight.layerMask) && sight.eye.y > WaterLevel() &&
           sight.Sees(water_->WorldBounds());
}

void StillWater::Immerse(DrawList& list, size_t firstItem, const Bounds& bounds) const {
    const float waterLevel = WaterLevel();
    if (bounds.min.y < waterLevel && bounds.max.y > waterLevel && HeightAt(*water_, bounds.Centre()))
        list.Immerse(firstItem, waterLevel);
}

void StillWater::Mirror(DrawList& list, Renderer& renderer, const Bounds& bounds) const {
    const float waterLevel = WaterLevel();
    if (bounds.max.y <= waterLevel) return;
    const Material& waterMaterial = *water_->SharedMaterial();
    const bool isWater = waterMaterial.Shader() == "Water",
               hasRipples = isWater && waterMaterial.CurrentLook().waves > 0;
    // Water without ripples is for weak devices, and doesn't reflect the land. So it must not reflect animals
    // on land or on a rock either: their reflections would float in the water.
    if (isWater && !hasRipples &&
        (bounds.min.y > waterLevel + bounds.Size().y || !HeightAt(*water_, bounds.Centre())))
        return;
    const Sight& sight = list.sight;
    Bounds reflectionBounds = bounds;
    reflectionBounds.min.y = 2 * waterLevel - bounds.max.y;
    reflectionBounds.max.y = std::min(2 * waterLevel - bounds.min.y, waterLevel);
    if (!sight.Sees(reflectionBounds)) return;
    // The land hides most reflections. This one is visible if the line of sight to its head, body or feet
    // goes through the water's surface.
    const Vector3 reflectionCentre = reflectionBounds.Centre();
    for (float y : {reflectionBounds.min.y, reflectionCentre.y, reflectionBounds.max.y}) {
        const Vector3 rayToReflection = Vector3(reflectionCentre.x, y, reflectionCentre.z) - sight.eye;
        if (!HeightAt(*water_, sight.eye + rayToReflection * ((waterLevel - sight.eye.y) /
                                                              std::min(rayToReflection.y, -0.01f))))
            continue;
        const size_t firstItem = list.Size();
        renderer.Draw(list);
        return list.Mirror(firstItem, waterLevel, hasRipples);
    }
}

} // namespace engine
