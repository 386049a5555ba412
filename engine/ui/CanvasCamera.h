// Stands beside a camera and draws all canvases over what it has seen.
//
// A camera that sees no layer is there for the canvases alone: it is kept looking straight at them, so that
// its screen and world points are theirs, with the world's origin in the middle.
#pragma once

#include <vector>

#include "engine/render/Camera.h"

namespace engine {

class Canvas;

class CanvasCamera : public Component {
  public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override { Fit(); }

    REFLECT(CanvasCamera, Component)

  private:
    Camera::Over Prepare(const Camera& camera);
    void Draw(Camera& camera);
    void Fit();

    std::vector<Canvas*> drawn_; // when it last did
};

} // namespace engine
