// Base of all that is seen on a canvas. Fields are plain: write them, and the next frame shows it.
#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiMesh.h"

namespace engine {

class Canvas;

class Graphic : public Component {
  public:
    Color color;
    // Also a fully transparent graphic catches touches, unless told not to.
    bool catchesTouches = true;
    bool greyed = false; // without its colours, as things that are off

    RectTransform* Rectangle() const;

    // Fills the empty mesh, in the node's own coordinates. Override it to draw something of your own.
    virtual void Build(UiMesh&) {}
    // Whether a touch within the rectangle meets it; the point is in the node's own coordinates. A graphic with a hole
    // says no inside it.
    virtual bool HitTest(Vector2) { return true; }
    // Whether it must be built again; asked each frame. Compares what `Build` reads with what it read last.
    virtual bool LooksDifferent() { return false; }
    // Builds it again in the next frame: for what `LooksDifferent` doesn't know.
    void Redraw() { ++redraws_; }
    uint32_t Redraws() const { return redraws_; }

    void OnCreated() override;

    REFLECT(Graphic, Component, color, catchesTouches, greyed)

  private:
    uint32_t redraws_ = 0;
};

// A component that decides about touches on its node and everything below it.
class TouchFilter {
  public:
    virtual ~TouchFilter() = default;
    virtual bool LetsTouch(Vector2 localPoint) = 0;
};

} // namespace engine
