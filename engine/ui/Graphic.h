// Base class of everything visible on a canvas. Changed fields take effect in the next frame.
#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/painting/UiMesh.h"

namespace engine {

struct GraphicCache;

// Decides which touches reach its node and everything below it. For example, a mask with a hole lets touches
// in the hole pass through to what lies behind. The point is in the node's coordinates and may be outside its
// rectangle.
class TouchFilter {
  public:
    virtual ~TouchFilter() = default;
    virtual bool HitTest(Vector2 point) = 0;
};

class Graphic : public Component, public TouchFilter {
  public:
    Color color;
    // Even a fully transparent graphic catches touches, unless this is false.
    bool catchesTouches = true;
    bool greyed = false; // drawn without colours, like a disabled control

    RectTransform* Rectangle() const;

    // Fills the empty mesh, in the node's coordinates. Override it to draw a new kind of graphic.
    virtual void Build(UiMesh&) {}
    bool HitTest(Vector2) override { return true; }
    // Returns whether the mesh has to be built again. Called in every frame; compares the values that `Build`
    // uses with those of the last build.
    virtual bool LooksDifferent() { return false; }
    // Returns whether the graphic is opaque everywhere, so that anything below it needn't be drawn.
    virtual bool IsOpaque() const { return false; }

    Graphic();
    ~Graphic() override;
    void OnCreated() override;

    REFLECT(Graphic, Component, color, catchesTouches, greyed)

  private:
    friend class CanvasPainter;
    std::unique_ptr<GraphicCache> cache_; // the painter's cache
};

} // namespace engine
