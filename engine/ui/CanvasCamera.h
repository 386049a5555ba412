// Stands beside a camera and draws all canvases over what it has seen.
//
// A camera that sees no layer is there for the canvases alone: it is kept looking straight at them, so that
// its screen and world points are theirs, with the world's origin in the middle.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class Camera;

class CanvasCamera : public Component {
  public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override { Fit(); }

    REFLECT(CanvasCamera, Component)

  private:
    void Draw(Camera& camera);
    void Fit();
};

} // namespace engine
