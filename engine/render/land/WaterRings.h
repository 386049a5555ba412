// Rings that run over the water from whatever swims or wades in it. It stands on the water.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

class WaterRings : public Renderer {
  public:
    WaterRings();

    float seconds = 3;  // until one has faded
    float speed = 0.5f; // metres a second that one grows on each side

    int Count() const { return static_cast<int>(rings_.size()); }

    void OnLateUpdate() override;
    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(WaterRings, Renderer, seconds, speed)

  private:
    struct Ring {
        const Renderer* from;
        Vector3 at;
        float wide, age; // metres from its middle when it began; seconds
    };
    void Follow(const Renderer& swimmer);
    float Reach(const Ring& ring) const { return ring.wide + ring.age * speed; }

    std::vector<Ring> rings_; // old ones first
    MeshBuffers buffers_;
};

} // namespace engine
