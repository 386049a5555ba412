// A picture that cameras draw: shown by a raw image, on a mesh, or read back.
#pragma once

#include "engine/render/Texture.h"

namespace engine {

class RenderTexture : public Texture {
  public:
    enum class Format { Color, Depth };

    // `samples` above 1 smooths edges.
    RenderTexture(int width, int height, int samples = 1, Format format = Format::Color);
    ~RenderTexture() override;

    bool Exists() const { return handle_ != 0; }
    void Create();  // done by the first camera that draws it
    void Release(); // gives the memory back; the next camera makes it anew
    void Resize(int width, int height);

    unsigned Handle() override;
    unsigned Framebuffer(); // where cameras draw
    void Resolve();         // after drawing: with several samples, makes the picture of them
    Picture Read();

  private:
    int samples_;
    Format format_;
    unsigned framebuffer_ = 0, depth_ = 0;
    unsigned smoothFramebuffer_ = 0, smoothColor_ = 0; // with several samples a pixel
};

} // namespace engine
