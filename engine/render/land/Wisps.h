// Thin strokes of haze all over the sky, which only a scope shows: against them a bird is seen to fly where
// there is nothing else around it.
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
    void Build();

    std::unique_ptr<MeshBuffers> buffers_; // from the first frame on
    uint32_t corners_ = 0;
};

} // namespace engine
