// Rain or snow. The drops are spread over the camera's view, not over the land. So a few drops are enough,
// and a scope shows as many as any other view. Objects in front of the drops hide them.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

class Precipitation : public Renderer {
  public:
    Precipitation();

    int drops = 150;
    Color color{0.86f, 0.9f, 0.92f, 0.3f};
    float speed = 2; // heights of the picture per second
    // As fractions of the picture's height:
    float length = 0.07f, width = 0.002f;
    float sway = 0;      // how far flakes swing to each side
    float slant = 0.12f; // how far a drop moves to the right while it falls by 1

    Bounds WorldBounds() const override { return {Vector3(-1e4f), Vector3(1e4f)}; }
    void Draw(DrawList& list) override;

    REFLECT(Precipitation, Renderer, drops, color, speed, length, width, sway, slant)

  private:
    MeshBuffers buffers_; // the drops, placed anew in each frame
};

} // namespace engine
