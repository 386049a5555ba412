#include "engine/render/effects/Ribbon.h"

namespace engine {

void Ribbon::Draw(DrawList& list, const std::vector<Point>& points, const Material& material) {
    if (points.size() < 2) return;
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    float length = 0, done = 0;
    for (size_t i = 1; i < points.size(); ++i) length += glm::distance(points[i].at, points[i - 1].at);
    for (size_t i = 0; i < points.size(); ++i) {
        const Point& point = points[i];
        if (i > 0) done += glm::distance(point.at, points[i - 1].at);
        Vector3 along = points[std::min(i + 1, points.size() - 1)].at - points[i > 0 ? i - 1 : 0].at;
        Vector3 away = list.sight.eye - point.at;
        Vector3 side = Normalized(glm::cross(along, away)) * (point.width / 2);
        float part = length > 0 ? done / length : 0;
        vertices.emplace_back(point.at - side, Normalized(away), point.color, Vector2(part, 0));
        vertices.emplace_back(point.at + side, Normalized(away), point.color, Vector2(part, 1));
        if (i == 0) continue;
        auto last = static_cast<uint32_t>(vertices.size()) - 1;
        for (uint32_t back : {3, 2, 1, 1, 2, 0}) indices.push_back(last - back);
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    float distance = glm::distance(points[points.size() / 2].at, list.sight.eye);
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), material, Matrix4(1), distance);
}

} // namespace engine
