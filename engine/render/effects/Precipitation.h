// Rain or snow. It falls through the picture, not through the land: each view has as much of it, a scope's
// too, and a few drops do. Things that are nearer hide them.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

class Precipitation : public Renderer {
  public:
    Precipitation();

    int drops = 150;
    Color color{0.86f, 0.9f, 0.92f, 0.3f};
    // In heights of the picture:
    float speed = 2; // a second
    float length = 0.07f, width = 0.002f;
    float sway = 0;      // of flakes, to each side
    float slant = 0.12f; // to the right, for each that it falls

    Bounds WorldBounds() const override { return {Vector3(-1e4f), Vector3(1e4f)}; }
    void Draw(DrawList& list) override;

    REFLECT(Precipitation, Renderer, drops, color, speed, length, width, sway, slant)

  private:
    MeshBuffers buffers_;
};

} // namespace engine
