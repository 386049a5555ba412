// Shapes that need no sprite: a ring, and a rectangle with a hole that lets touches through.
#pragma once

#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

class UIDrawCircle : public Image {
  public:
    float fill = 10; // thickness of the ring
    float Radius() const { return radius; }
    void Build(UiMesh& mesh) override;
    bool LooksDifferent() override;
    REFLECT(UIDrawCircle, Image, fill)

  private:
    float radius = 0, lastFill_ = -1; // of the ring that was drawn last: outer radius, thickness
};

class UIHoleMask : public Image {
  public:
    // The hole, from its lower left corner, in local coordinates.
    float mask_x = 0, mask_y = 0, mask_w = 0, mask_h = 0;
    Rect Hole() const { return {mask_x, mask_y, mask_w, mask_h}; }
    void Build(UiMesh& mesh) override;
    bool HitTest(Vector2 point) override;
    bool LooksDifferent() override;
    REFLECT(UIHoleMask, Image, mask_x, mask_y, mask_w, mask_h)

  private:
    Rect lastHole_; // the hole that was drawn last
};

} // namespace game
