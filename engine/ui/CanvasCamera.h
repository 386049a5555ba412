// Stands beside a camera and draws all canvases over what it has seen.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class Camera;

class CanvasCamera : public Component {
  public:
    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(CanvasCamera, Component)

  private:
    void Draw(Camera& camera);
};

} // namespace engine
