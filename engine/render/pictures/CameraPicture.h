// Copies what a camera has just drawn, as the input of full-screen effects. For handlers of
// `Camera::onDrawn`:
//
//     RenderTexture& source = picture.Take(camera); // the camera's framebuffer is still bound afterwards
//     material->Draw(source);
#pragma once

#include <memory>

#include "engine/render/GraphicsName.h"
#include "engine/render/pictures/RenderTexture.h"

namespace engine {

class Camera;

class CameraPicture {
  public:
    CameraPicture();
    ~CameraPicture();
    CameraPicture(const CameraPicture&) = delete;

    RenderTexture& Take(const Camera& camera);
    // Copies the depth: 0 at the near plane, 1 at the far one, not linear. Always returns the same texture.
    std::shared_ptr<Texture> TakeDepths(const Camera& camera);

  private:
    class Depths;
    std::unique_ptr<RenderTexture> colorCopy_;
    std::shared_ptr<Depths> depthCopy_;
};

} // namespace engine
