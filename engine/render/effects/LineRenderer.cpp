#include "engine/render/effects/LineRenderer.h"

namespace engine {

REGISTER_COMPONENT(LineRenderer)

Bounds LineRenderer::WorldBounds() const {
    if (points.empty()) return {transform->Position(), transform->Position()};
    Bounds bounds{points[0], points[0]};
    for (Vector3 point : points) bounds.Add(point);
    if (!inWorld) bounds = bounds.Under(transform->LocalToWorld());
    Vector3 halfWidth(std::max(startWidth, endWidth) / 2);
    return {bounds.min - halfWidth, bounds.max + halfWidth};
}

void LineRenderer::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!material || list.sight.ofSun) return;
    std::vector<Ribbon::Point> ribbonPoints;
    for (size_t i = 0; i < points.size(); ++i) {
        float lineFraction =
            points.size() > 1 ? static_cast<float>(i) / static_cast<float>(points.size() - 1) : 0;
        ribbonPoints.push_back({inWorld ? points[i] : transform->TransformPoint(points[i]),
                                Lerp(startWidth, endWidth, lineFraction),
                                Lerp(startColor, endColor, lineFraction)});
    }
    ribbon_.Draw(list, ribbonPoints, *material);
}

} // namespace engine
