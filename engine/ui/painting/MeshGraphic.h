// Triangles that the game makes itself, with a touch test of their own.
#pragma once

#include <functional>

#include "engine/ui/Graphic.h"

namespace engine {

class MeshGraphic : public Graphic {
  public:
    std::function<void(UiMesh&, const Rect&)> draw; // call Redraw() when it would draw something else
    std::function<bool(Vector2)> hit;               // none: the whole rectangle

    void Build(UiMesh& mesh) override;
    bool HitTest(Vector2 point) override { return !hit || hit(point); }

    REFLECT(MeshGraphic, Graphic)
};

} // namespace engine
