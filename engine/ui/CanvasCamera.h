// Draws all canvases over the picture of the camera on the same object.
//
// A camera with an empty layer mask only draws the canvases. It is kept straight in front of them, so that
// its conversions between screen and world points fit the UI.
#pragma once

#include <vector>

#include "engine/render/Camera.h"

namespace engine {

class Canvas;

class CanvasCamera : public Component {
  public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override { FitToCanvas(); }

    REFLECT(CanvasCamera, Component)

  private:
    Camera::Over PrepareCanvases(const Camera& camera);
    void DrawCanvases(Camera& camera);
    void FitToCanvas();

    std::vector<Canvas*> lastDrawnCanvases_; // the canvases in the last picture
};

} // namespace engine
