// Birds that circle in the distance. A loud noise scatters them; half a minute later they are back.
//
//     Flock::Startle(muzzle->transform->Position());
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

class Flock : public Renderer {
  public:
    Flock();

    int birds = 5;
    float radius = 30; // metres of their circle around the object
    float speed = 9;   // metres a second
    float wingspan = 2;
    Color color{0.16f, 0.2f, 0.25f, 1};

    // Scatters all flocks. The sound takes longer to reach distant ones.
    static void Startle(Vector3 noisePosition);

    void OnLateUpdate() override;
    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(Flock, Renderer, birds, radius, speed, wingspan, color)

  private:
    // `angleAhead`: radians further along the circle.
    Vector3 BirdPosition(int bird, float angleAhead = 0) const;

    double circledAngle_ = 0; // radians that the flock has circled
    double startleTime_ = -1e9;
    float fear_ = 0; // 0 to 1
    Vector3 fleeDirection_{0};
    MeshBuffers buffers_;
};

} // namespace engine
