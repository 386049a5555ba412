#include "engine/render/effects/LineRenderer.h"

namespace engine {

REGISTER_COMPONENT(LineRenderer)

Bounds LineRenderer::WorldBounds() const {
    if (points.empty()) return {transform->Position(), transform->Position()};
    Bounds bounds{points[0], points[0]};
    for (Vector3 point : points) bounds.Add(point);
    if (!inWorld) bounds = bounds.Under(transform->LocalToWorld());
    Vector3 half(std::max(startWidth, endWidth) / 2);
    return {bounds.min - half, bounds.max + half};
}

void LineRenderer::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!material || list.sight.ofSun) return;
    std::vector<Ribbon::Point> line;
    for (size_t i = 0; i < points.size(); ++i) {
        float part = points.size() > 1 ? static_cast<float>(i) / static_cast<float>(points.size() - 1) : 0;
        line.push_back({inWorld ? points[i] : transform->TransformPoint(points[i]),
                        Lerp(startWidth, endWidth, part), Lerp(startColor, endColor, part)});
    }
    ribbon_.Draw(list, line, *material);
}

} // namespace engine
