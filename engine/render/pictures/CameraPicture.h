// What a camera has just drawn, to be drawn anew. For handlers of `Camera::onDrawn`:
//
//     RenderTexture& source = picture.Take(camera); // and its framebuffer is bound again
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
    // How far everything is: 0 at the near plane, 1 at the far one, and not evenly. The same picture in each
    // call.
    std::shared_ptr<Texture> TakeDepths(const Camera& camera);

  private:
    class Depths;
    std::unique_ptr<RenderTexture> picture_;
    std::shared_ptr<Depths> depths_;
};

} // namespace engine
