// Thin strokes of haze all over the sky, which are only visible through a scope. When the scope follows a
// bird in an otherwise empty sky, only they show that the bird is moving.
#pragma once

#include <memory>

#include "engine/render/Renderer.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

class Wisps : public Renderer {
  public:
    Wisps();

    int count = 3600;
    float highest = 20; // degrees above the horizon

    Bounds WorldBounds() const override { return {transform->Position(), transform->Position()}; }
    void Draw(DrawList& list) override;

    REFLECT(Wisps, Renderer, count, highest)

  private:
    void BuildStrokes();

    std::unique_ptr<MeshBuffers> buffers_; // created in the first frame
    uint32_t strokeIndexCount_ = 0;
};

} // namespace engine
