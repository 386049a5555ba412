// A picture that cameras draw: shown by a raw image, on a mesh, or read back.
#pragma once

#include "engine/render/pictures/Texture.h"

namespace engine {

class RenderTexture : public Texture {
  public:
    enum class Format {
        Color,
        Opaque, // colours without transparency
        Depth,  // distances only, as shadows need them
    };

    // More than one sample a pixel smooths edges.
    RenderTexture(int width, int height, int samples = 1, Format format = Format::Color);
    ~RenderTexture() override;

    bool Exists() const { return handle_ != 0; }
    bool IsOpaque() const { return format_ == Format::Opaque; }
    void Create();  // done by the first camera that draws it
    void Release(); // gives the memory back; the next camera makes it anew
    void Resize(int width, int height);
    void SetSamples(int samples);
    int Samples() const { return samples_; }
    int SamplesNow() const { return drawn_ ? smoothSamples_ : samples_; }

    unsigned Handle() override;
    // Where cameras draw, if need be with more samples than usual. What was drawn with others stays, but for
    // the distances.
    unsigned Framebuffer(int samples = 0);
    void Resolve();                                 // ends the drawing: makes one picture of several samples
    unsigned ReadFramebuffer();                     // holds the finished picture
    uint32_t Drawings() const { return drawings_; } // another number when something else may be on it
    Picture Read();

  private:
    unsigned MakeFramebuffer(unsigned texture, unsigned color, unsigned depth);
    void MakeSmooth(int samples);
    void ReleaseSmooth();

    int samples_;
    Format format_;
    GraphicsName framebuffer_, depth_;
    GraphicsName smoothFramebuffer_, smoothColor_, smoothDepth_; // with several samples a pixel
    int smoothSamples_ = 0;
    uint32_t drawings_ = 0;
    bool drawn_ = false; // with several, and not yet in the picture
};

} // namespace engine
