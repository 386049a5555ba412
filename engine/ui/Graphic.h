// Base of all that is seen on a canvas. Fields are plain: write them, and the next frame shows it.
#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/painting/UiMesh.h"

namespace engine {

struct DrawnGraphic;

// Decides about touches on its node and everything below it: a mask with a hole lets them through there. The
// point is in the node's own coordinates, and may lie outside its rectangle.
class TouchFilter {
  public:
    virtual ~TouchFilter() = default;
    virtual bool HitTest(Vector2 point) = 0;
};

class Graphic : public Component, public TouchFilter {
  public:
    Color color;
    // Also a fully transparent graphic catches touches, unless told not to.
    bool catchesTouches = true;
    bool greyed = false; // without its colours, as things that are off

    RectTransform* Rectangle() const;

    // Fills the empty mesh, in the node's own coordinates. Override it to draw something of your own.
    virtual void Build(UiMesh&) {}
    bool HitTest(Vector2) override { return true; }
    // Whether it must be built again; asked each frame. Compares what `Build` reads with what it read last.
    virtual bool LooksDifferent() { return false; }
    // Whether nothing shines through where it is built: what lies below then needn't be drawn.
    virtual bool IsOpaque() const { return false; }

    Graphic();
    ~Graphic() override;
    void OnCreated() override;

    REFLECT(Graphic, Component, color, catchesTouches, greyed)

  private:
    friend class CanvasPainter;
    std::unique_ptr<DrawnGraphic> drawn_; // what the painter keeps of it
};

} // namespace engine
