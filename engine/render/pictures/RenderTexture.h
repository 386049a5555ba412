// A texture that cameras draw into. It can be shown in the UI or on a mesh, or read back.
#pragma once

#include "engine/render/pictures/Texture.h"

namespace engine {

class RenderTexture : public Texture {
  public:
    enum class Format {
        Color,
        Opaque, // colours without transparency
        Depth,  // only depth, for shadow maps
    };

    // Several samples per pixel smooth the edges.
    RenderTexture(int width, int height, int samples = 1, Format format = Format::Color);
    ~RenderTexture() override;

    bool Exists() const { return handle_ != 0; }
    bool IsOpaque() const { return format_ == Format::Opaque; }
    void Create();  // called on first use
    void Release(); // frees the memory; the next use creates the texture again
    void Resize(int width, int height);
    void SetSamples(int samples);
    int Samples() const { return defaultSamples_; }
    int SamplesNow() const { return hasUnresolvedSamples_ ? multisampleCount_ : defaultSamples_; }

    unsigned Handle() override;
    // Returns the framebuffer to draw into, with this number of samples per pixel; 0 = `Samples()`. If the
    // number changes, the picture is kept, but its depth is lost.
    unsigned Framebuffer(int samples = 0);
    void Resolve();                                     // ends the drawing: merges the samples of each pixel
    unsigned ReadFramebuffer();                         // holds the finished picture
    uint32_t Drawings() const { return drawingCount_; } // changes whenever the picture may have changed
    Picture Read();

  private:
    unsigned MakeFramebuffer(unsigned texture, unsigned colorBuffer, unsigned depthBuffer);
    void CreateMultisampleBuffers(int samples);
    void ReleaseMultisampleBuffers();

    int defaultSamples_;
    Format format_;
    GraphicsName framebuffer_, depthBuffer_;
    GraphicsName multisampleFramebuffer_, multisampleColor_, multisampleDepth_;
    int multisampleCount_ = 0; // samples per pixel in these buffers
    uint32_t drawingCount_ = 0;
    bool hasUnresolvedSamples_ = false;
};

} // namespace engine
