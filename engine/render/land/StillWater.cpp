#include "engine/render/land/StillWater.h"

#include "engine/render/DrawList.h"
#include "engine/render/Painter.h"

namespace engine {

REGISTER_COMPONENT(StillWater)

std::optional<float> HeightAt(const MeshRenderer& surface, Vector3 place) {
    const Bounds whole = surface.WorldBounds();
    if (!surface.mesh || place.x < whole.min.x || place.x > whole.max.x || place.z < whole.min.z ||
        place.z > whole.max.z)
        return {};
    const Mesh& mesh = *surface.mesh;
    const Vector3 at = surface.transform->InverseTransformPoint(place);
    auto side = [&](Vector3 from, Vector3 to) {
        return (to.x - from.x) * (at.z - from.z) - (to.z - from.z) * (at.x - from.x);
    };
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const Vector3 a = mesh.positions[mesh.indices[i]], b = mesh.positions[mesh.indices[i + 1]],
                      c = mesh.positions[mesh.indices[i + 2]];
        const float ofC = side(a, b), ofA = side(b, c), ofB = side(c, a), all = ofA + ofB + ofC;
        if (all == 0 || ofA * all < 0 || ofB * all < 0 || ofC * all < 0) continue;
        return surface.transform->TransformPoint({at.x, (a.y * ofA + b.y * ofB + c.y * ofC) / all, at.z}).y;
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
    return water_ && water_->object->IsOnOneOf(sight.layerMask) && sight.eye.y > Level() &&
           sight.Sees(water_->WorldBounds());
}

void StillWater::Immerse(DrawList& list, size_t first, const Bounds& bounds) const {
    const float level = Level();
    if (bounds.min.y < level && bounds.max.y > level && HeightAt(*water_, bounds.Centre()))
        list.Immerse(first, level);
}

void StillWater::Mirror(DrawList& list, Renderer& renderer, const Bounds& bounds) const {
    const float level = Level();
    if (bounds.max.y <= level) return;
    const Material& surface = *water_->SharedMaterial();
    const bool isWater = surface.Shader() == "Water", ripples = isWater && surface.CurrentLook().waves > 0;
    // Water without ripples is for weak devices, and doesn't reflect the land. So it must not reflect animals
    // on land or on a rock either: their reflections would float in the water.
    if (isWater && !ripples &&
        (bounds.min.y > level + bounds.Size().y || !HeightAt(*water_, bounds.Centre())))
        return;
    const Sight& sight = list.sight;
    Bounds image = bounds;
    image.min.y = 2 * level - bounds.max.y;
    image.max.y = std::min(2 * level - bounds.min.y, level);
    if (!sight.Sees(image)) return;
    // The land hides most reflections. This one is visible if the line of sight to its head, body or feet
    // goes through the water's surface.
    const Vector3 middle = image.Centre();
    for (float y : {image.min.y, middle.y, image.max.y}) {
        const Vector3 ray = Vector3(middle.x, y, middle.z) - sight.eye;
        if (!HeightAt(*water_, sight.eye + ray * ((level - sight.eye.y) / std::min(ray.y, -0.01f)))) continue;
        const size_t first = list.Size();
        renderer.Draw(list);
        return list.Mirror(first, level, ripples);
    }
}

} // namespace engine
