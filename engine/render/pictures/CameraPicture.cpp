#include "engine/render/pictures/CameraPicture.h"

#include <array>

#include <epoxy/gl.h>

#include "engine/render/Camera.h"
#include "engine/render/Painter.h"

namespace engine {

// A copy of a depth buffer. Copying requires the format that `RenderTexture` uses.
class CameraPicture::Depths : public Texture {
  public:
    ~Depths() override { Release(); }

    unsigned Handle() override { return handle_; }
    unsigned Framebuffer(int width, int height) {
        if (framebuffer_ && width == width_ && height == height_) return framebuffer_;
        Release();
        width_ = width;
        height_ = height;
        unsigned graphicsName = 0;
        glGenTextures(1, &graphicsName);
        handle_ = graphicsName;
        glBindTexture(GL_TEXTURE_2D, graphicsName);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH24_STENCIL8, width, height);
        for (unsigned filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
        areSamplingSettingsStale_ = false;
        glGenFramebuffers(1, &graphicsName);
        framebuffer_ = graphicsName;
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, graphicsName);
        glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, handle_, 0);
        return framebuffer_;
    }

  private:
    void Release() {
        if (framebuffer_) glDeleteFramebuffers(1, framebuffer_.Address());
        if (handle_) glDeleteTextures(1, handle_.Address());
        framebuffer_ = handle_ = 0;
    }
    GraphicsName framebuffer_;
};

CameraPicture::CameraPicture() = default;
CameraPicture::~CameraPicture() = default;

RenderTexture& CameraPicture::Take(const Camera& camera) {
    RenderTexture& target = Painter::Current().TargetOf(camera);
    std::array<int, 4> viewport{}; // of the target: left, bottom, width, height
    glGetIntegerv(GL_VIEWPORT, viewport.data());
    const auto [left, bottom, width, height] = viewport;
    if (!colorCopy_) colorCopy_ = std::make_unique<RenderTexture>(width, height);
    colorCopy_->Resize(width, height);

    const int samples = target.SamplesNow();
    target.Resolve();
    const unsigned copyFramebuffer = colorCopy_->ReadFramebuffer();
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.ReadFramebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copyFramebuffer);
    glBlitFramebuffer(left, bottom, left + width, bottom + height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
    glEnable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer(samples));
    return *colorCopy_;
}

std::shared_ptr<Texture> CameraPicture::TakeDepths(const Camera& camera) {
    RenderTexture& target = Painter::Current().TargetOf(camera);
    if (!depthCopy_) depthCopy_ = std::make_shared<Depths>();
    const int width = target.Width(), height = target.Height();
    const unsigned cameraFramebuffer = target.Framebuffer(target.SamplesNow()),
                   copyFramebuffer = depthCopy_->Framebuffer(width, height);
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, cameraFramebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copyFramebuffer);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    glEnable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_FRAMEBUFFER, cameraFramebuffer);
    return depthCopy_;
}

} // namespace engine
