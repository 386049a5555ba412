#include "engine/render/effects/Ribbon.h"

namespace engine {

void Ribbon::Draw(DrawList& list, const std::vector<Point>& points, const Material& material) {
    if (points.size() < 2) return;
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    float totalLength = 0, lengthSoFar = 0;
    for (size_t i = 1; i < points.size(); ++i)
        totalLength += glm::distance(points[i].position, points[i - 1].position);
    for (size_t i = 0; i < points.size(); ++i) {
        const Point& point = points[i];
        if (i > 0) lengthSoFar += glm::distance(point.position, points[i - 1].position);
        Vector3 direction =
            points[std::min(i + 1, points.size() - 1)].position - points[i > 0 ? i - 1 : 0].position;
        Vector3 toEye = list.sight.eye - point.position;
        Vector3 sideOffset = Normalized(glm::cross(direction, toEye)) * (point.width / 2);
        float lengthFraction = totalLength > 0 ? lengthSoFar / totalLength : 0;
        vertices.emplace_back(point.position - sideOffset, Normalized(toEye), point.color,
                              Vector2(lengthFraction, 0));
        vertices.emplace_back(point.position + sideOffset, Normalized(toEye), point.color,
                              Vector2(lengthFraction, 1));
        if (i == 0) continue;
        auto lastVertex = static_cast<uint32_t>(vertices.size()) - 1;
        for (uint32_t offset : {3, 2, 1, 1, 2, 0}) indices.push_back(lastVertex - offset);
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    float distance = glm::distance(points[points.size() / 2].position, list.sight.eye);
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), material, Matrix4(1), distance);
}

} // namespace engine
