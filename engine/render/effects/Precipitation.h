// Rain or snow. The drops fill the camera's view instead of the land. So a few drops are enough, and a scope
// shows as many as any other view. Objects in front hide them.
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
    float speed = 2; // per second
    float length = 0.07f, width = 0.002f;
    float sway = 0;      // how far flakes swing to each side
    float slant = 0.12f; // how far a drop moves to the right while it falls by 1

    Bounds WorldBounds() const override { return {Vector3(-1e4f), Vector3(1e4f)}; }
    void Draw(DrawList& list) override;

    REFLECT(Precipitation, Renderer, drops, color, speed, length, width, sway, slant)

  private:
    MeshBuffers buffers_;
};

} // namespace engine
