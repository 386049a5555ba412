// The sheet that a UI is drawn on: its rectangle is the screen in canvas units. Drawing order is the order of the
// hierarchy, later siblings on top. Its centre is the world's origin, so a canvas unit is a world unit.
#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

namespace engine {


class CanvasPainter;

class Canvas final : public Component {
  public:
    Vector2 designSize{2160, 1080};
    float match = 0; // 0: as wide as designed, 1: as high as designed, between: both a little
    int order = 0;   // canvases with a higher one lie on top


    // Pixels for each canvas unit.
    float Scale() const;
    Vector2 Size() const;
    RectTransform* Rectangle() const;

    // Screen points are pixels from the lower left corner, canvas points units from the centre.
    Vector2 ScreenToCanvas(Vector2 screen) const;
    Vector2 CanvasToScreen(Vector2 point) const;

    // Takes over the screen's present size. Happens by itself each frame.
    void Fit();

    // The canvas that an object is drawn on.
    static Canvas* Of(const SceneObject* object);

    Canvas();
    ~Canvas() override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    CanvasPainter& Painter() { return *painter_; }
    REFLECT(Canvas, Component, designSize, match, order)

  private:
    std::unique_ptr<CanvasPainter> painter_;
};

} // namespace engine
