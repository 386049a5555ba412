// The root of a UI. Its rectangle is the screen in canvas units, with the world's origin in the centre; a
// canvas unit is a world unit. Nodes are drawn in the order of the hierarchy, later siblings on top.
#pragma once

#include <memory>
#include <vector>

#include "engine/ui/CanvasTree.h"
#include "engine/ui/layout/LayoutElement.h"

namespace engine {

class CanvasPainter;

class Canvas final : public Component {
  public:
    static constexpr float kWholeDesign = -1;
    Vector2 designSize{2160, 1080};
    // How the scale is chosen: 0 = as wide as designed, 1 = as high as designed; `kWholeDesign` = so that all
    // of the design is visible.
    float match = kWholeDesign;
    int order = 0; // canvases with a higher order are on top

    // Pixels per canvas unit.
    float Scale() const;
    Vector2 Size() const;
    RectTransform* Rectangle() const;

    // Screen points are in pixels from the lower left corner, canvas points in canvas units from the centre.
    Vector2 ScreenToCanvas(Vector2 screenPoint) const;
    Vector2 CanvasToScreen(Vector2 canvasPoint) const;

    static const std::vector<Canvas*>& All(); // the active ones, the lowest first
    static Canvas* Main();                    // the active one with the lowest `order`, or null

    Canvas();
    ~Canvas() override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    // ---- Used in each frame by the event system, the layout and the painter ----
    void Fit(); // adapts the rectangle to the current screen size
    const std::vector<CanvasNode>& Nodes() { return tree_.Nodes(*object); } // active ones, in drawing order
    uint32_t TreeVersion() { return Nodes(), tree_.Version(); }
    CanvasPainter& Painter() { return *painter_; }
    ChangeHash lastLayoutHash; // a hash of everything that the last layout depended on

    REFLECT(Canvas, Component, designSize, match, order)

  private:
    CanvasTree tree_; // the active nodes, for `Nodes`
    std::unique_ptr<CanvasPainter> painter_;
};

Rect OnCanvas(const RectTransform& node); // the node's rectangle, in canvas units from the centre

} // namespace engine
