// The sheet that a UI is drawn on: its rectangle is the screen in canvas units. Drawing order is the order of
// the hierarchy, later siblings on top. Its centre is the world's origin, so a canvas unit is a world unit.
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
    // 0: as wide as designed, 1: as high as designed; `kWholeDesign`: whichever shows all of the design.
    float match = kWholeDesign;
    int order = 0; // canvases with a higher one lie on top

    // Pixels for each canvas unit.
    float Scale() const;
    Vector2 Size() const;
    RectTransform* Rectangle() const;

    // Screen points are pixels from the lower left corner, canvas points units from the centre.
    Vector2 ScreenToCanvas(Vector2 screen) const;
    Vector2 CanvasToScreen(Vector2 point) const;

    // Those that are shown, lowest first; and the lowest one.
    static const std::vector<Canvas*>& All();
    static Canvas* Main();

    Canvas();
    ~Canvas() override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    // ---- For the frame ----
    void Fit(); // takes over the screen's present size
    const std::vector<CanvasNode>& Nodes() { return tree_.Nodes(*object); } // active ones, in drawing order
    uint32_t TreeVersion() { return Nodes(), tree_.Version(); }
    CanvasPainter& Painter() { return *painter_; }
    Stamp settled; // what the last layout depended on

    REFLECT(Canvas, Component, designSize, match, order)

  private:
    CanvasTree tree_;
    std::unique_ptr<CanvasPainter> painter_;
};

Rect OnCanvas(const RectTransform& node); // in units from the canvas' centre

} // namespace engine
