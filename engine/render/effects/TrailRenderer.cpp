#include "engine/render/effects/TrailRenderer.h"

#include "engine/frame/Time.h"

namespace engine {

REGISTER_COMPONENT(TrailRenderer)

void TrailRenderer::OnLateUpdate() {
    while (!points_.empty() && Time::time - points_.back().born > seconds) points_.pop_back();
    Vector3 here = transform->Position();
    if (emits && (points_.empty() || glm::distance(points_.front().at, here) >= step))
        points_.push_front({here, Time::time});
}

void TrailRenderer::OnDisabled() {
    Clear();
    Renderer::OnDisabled();
}

Bounds TrailRenderer::WorldBounds() const {
    Bounds bounds{transform->Position(), transform->Position()};
    for (const Point& point : points_) bounds.Add(point.at);
    Vector3 half(std::max(startWidth, endWidth) / 2);
    return {bounds.min - half, bounds.max + half};
}

void TrailRenderer::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!material || list.sight.ofSun || points_.empty()) return;
    std::vector<Ribbon::Point> line;
    if (emits) line.push_back({transform->Position(), startWidth, startColor});
    for (const Point& point : points_) {
        float age = static_cast<float>((Time::time - point.born) / std::max(seconds, 1e-3f));
        line.push_back({point.at, Lerp(startWidth, endWidth, age), Lerp(startColor, endColor, age)});
    }
    ribbon_.Draw(list, line, *material);
}

} // namespace engine
