#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Runtime.h"
#include "engine/scene/SceneObject.h"
#include "engine/services/Screen.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/painting/CanvasPainter.h"

namespace engine {

REGISTER_COMPONENT(Canvas)

namespace {
std::vector<Canvas*> activeCanvases;
}

Canvas::Canvas() : painter_(std::make_unique<CanvasPainter>()) {}
Canvas::~Canvas() {
    std::erase(activeCanvases, this);
}

const std::vector<Canvas*>& Canvas::All() {
    return activeCanvases;
}
Canvas* Canvas::Main() {
    return activeCanvases.empty() ? nullptr : activeCanvases.front();
}

float Canvas::Scale() const {
    Vector2 pixelsPerDesignUnit = Vector2(Screen::Width(), Screen::Height()) / designSize;
    if (match < 0) return std::min(pixelsPerDesignUnit.x, pixelsPerDesignUnit.y);
    return std::pow(pixelsPerDesignUnit.x, 1 - match) * std::pow(pixelsPerDesignUnit.y, match);
}

Vector2 Canvas::Size() const {
    return Vector2(Screen::Width(), Screen::Height()) / Scale();
}

RectTransform* Canvas::Rectangle() const {
    return RectOf(object);
}

Vector2 Canvas::ScreenToCanvas(Vector2 screenPoint) const {
    return screenPoint / Scale() - Size() * 0.5f;
}
Vector2 Canvas::CanvasToScreen(Vector2 canvasPoint) const {
    return (canvasPoint + Size() * 0.5f) * Scale();
}

void Canvas::OnCreated() {
    object->GetOrAdd<RectTransform>();
    if (Runtime::Exists()) {
        Runtime::Current().Part<EventSystem>();
        Runtime::Current().Part<Layout>();
    }
    Fit();
}

void Canvas::OnEnabled() {
    auto firstHigherCanvas =
        std::ranges::find_if(activeCanvases, [&](Canvas* other) { return other->order > order; });
    activeCanvases.insert(firstHigherCanvas, this);
}

void Canvas::OnDisabled() {
    std::erase(activeCanvases, this);
}

void Canvas::Fit() {
    RectTransform& rect = *Rectangle();
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect.SetPivot({0.5f, 0.5f});
    rect.SetAnchoredPosition({0, 0});
    rect.SetSizeDelta(Size());
}

Rect OnCanvas(const RectTransform& node) {
    const Rect rect = node.LocalRect();
    // In a mirrored node, the two corners change places.
    const Vector2 corner(node.transform->TransformPoint(Vector3(rect.Min(), 0))),
        oppositeCorner(node.transform->TransformPoint(Vector3(rect.Max(), 0)));
    return Rect{corner.x, corner.y, 0, 0}.With({oppositeCorner.x, oppositeCorner.y, 0, 0});
}

} // namespace engine
