// A line through several points, such as an aiming beam or the path of a bullet.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/effects/Ribbon.h"

namespace engine {

class LineRenderer : public Renderer {
  public:
    LineRenderer() { throwsShadow = false; }

    std::vector<Vector3> points;
    bool inWorld = true; // whether `points` are in the world or relative to this object
    float startWidth = 0.05f, endWidth = 0.05f;
    Color startColor, endColor;

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(LineRenderer, Renderer, points, inWorld, startWidth, endWidth, startColor, endColor)

  private:
    Ribbon ribbon_; // draws the line as a band that faces the camera
};

} // namespace engine
