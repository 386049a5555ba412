#include "engine/render/effects/TrailRenderer.h"

#include "engine/frame/Time.h"

namespace engine {

REGISTER_COMPONENT(TrailRenderer)

void TrailRenderer::OnLateUpdate() {
    while (!points_.empty() && Time::time - points_.back().creationTime > seconds) points_.pop_back();
    Vector3 position = transform->Position();
    if (emits && (points_.empty() || glm::distance(points_.front().position, position) >= step))
        points_.push_front({position, Time::time});
}

void TrailRenderer::OnDisabled() {
    Clear();
    Renderer::OnDisabled();
}

Bounds TrailRenderer::WorldBounds() const {
    Bounds bounds{transform->Position(), transform->Position()};
    for (const Point& point : points_) bounds.Add(point.position);
    Vector3 halfWidth(std::max(startWidth, endWidth) / 2);
    return {bounds.min - halfWidth, bounds.max + halfWidth};
}

void TrailRenderer::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!material || list.sight.ofSun || points_.empty()) return;
    std::vector<Ribbon::Point> ribbonPoints;
    if (emits) ribbonPoints.push_back({transform->Position(), startWidth, startColor});
    for (const Point& point : points_) {
        float ageFraction = static_cast<float>((Time::time - point.creationTime) / std::max(seconds, 1e-3f));
        ribbonPoints.push_back({point.position, Lerp(startWidth, endWidth, ageFraction),
                                Lerp(startColor, endColor, ageFraction)});
    }
    ribbon_.Draw(list, ribbonPoints, *material);
}

} // namespace engine
