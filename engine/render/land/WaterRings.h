// Draws rings on the water around animals that swim or wade. Belongs on the object of the water's surface.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

class WaterRings : public Renderer {
  public:
    WaterRings();

    float seconds = 3;  // until a ring has faded
    float speed = 0.5f; // growth of the radius, in metres per second

    int Count() const { return static_cast<int>(rings_.size()); }

    void OnLateUpdate() override;
    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(WaterRings, Renderer, seconds, speed)

  private:
    struct Ring {
        const Renderer* swimmer;
        Vector3 centre;
        float initialRadius, age; // metres; seconds
    };
    void AddRingIfDue(const Renderer& swimmer);
    float RadiusOf(const Ring& ring) const { return ring.initialRadius + ring.age * speed; }

    std::vector<Ring> rings_; // the oldest first
    MeshBuffers buffers_;
};

} // namespace engine
