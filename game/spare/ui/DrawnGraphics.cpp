#include "game/spare/ui/DrawnGraphics.h"

#include <cmath>

namespace game {

REGISTER_COMPONENT(UIDrawCircle)
REGISTER_COMPONENT(UIHoleMask)

void UIDrawCircle::Build(UiMesh& mesh) {
    constexpr int kSides = 100;
    Rect rect = Rectangle()->LocalRect();
    Vector2 outerRadius = rect.Size() * 0.5f, innerRadius = outerRadius - Vector2(fill);
    radius = std::min(outerRadius.x, outerRadius.y);
    int firstVertex = 0, previousVertex = 0;
    for (int i = 0; i < kSides; ++i) {
        float angle = static_cast<float>(i) * 6.2831853f / kSides;
        Vector2 direction(std::sin(angle), std::cos(angle)); // from the top, clockwise
        int vertex = mesh.Vertex(rect.Centre() + innerRadius * direction, color);
        mesh.Vertex(rect.Centre() + outerRadius * direction, color);
        if (i == 0) {
            firstVertex = vertex;
        } else {
            mesh.Triangle(previousVertex, previousVertex + 1, vertex);
            mesh.Triangle(previousVertex + 1, vertex + 1, vertex);
        }
        previousVertex = vertex;
    }
    mesh.Triangle(previousVertex, previousVertex + 1, firstVertex);
    mesh.Triangle(previousVertex + 1, firstVertex + 1, firstVertex);
}

bool UIDrawCircle::LooksDifferent() {
    return std::exchange(lastFill_, fill) != fill || Image::LooksDifferent();
}

void UIHoleMask::Build(UiMesh& mesh) {
    Rect rect = Rectangle()->LocalRect(), hole = Hole();
    float right = rect.x + rect.width, top = rect.y + rect.height;
    float holeRight = hole.x + hole.width, holeTop = hole.y + hole.height;
    mesh.Quad({rect.x, rect.y, rect.width, hole.y - rect.y}, color);
    mesh.Quad({rect.x, holeTop, rect.width, top - holeTop}, color);
    mesh.Quad({rect.x, hole.y, hole.x - rect.x, hole.height}, color);
    mesh.Quad({holeRight, hole.y, right - holeRight, hole.height}, color);
}

bool UIHoleMask::HitTest(Vector2 point) {
    // A touch on the edge of the hole still goes through.
    return point.x < mask_x || point.x > mask_x + mask_w || point.y < mask_y || point.y > mask_y + mask_h;
}

bool UIHoleMask::LooksDifferent() {
    return !(std::exchange(lastHole_, Hole()) == Hole()) || Image::LooksDifferent();
}

} // namespace game
