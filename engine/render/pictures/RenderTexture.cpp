#include "engine/render/pictures/RenderTexture.h"

#include <algorithm>

#include <epoxy/gl.h>

#include "engine/base/Log.h"
#include "engine/render/Display.h"

namespace engine {

RenderTexture::RenderTexture(int width, int height, int samples, Format format)
    : defaultSamples_(std::max(samples, 1)), format_(format) {
    width_ = std::max(width, 1);
    height_ = std::max(height, 1);
}

RenderTexture::~RenderTexture() {
    Release();
}

unsigned RenderTexture::MakeFramebuffer(unsigned texture, unsigned colorBuffer, unsigned depthBuffer) {
    unsigned framebufferName = 0;
    glGenFramebuffers(1, &framebufferName);
    glBindFramebuffer(GL_FRAMEBUFFER, framebufferName);
    unsigned attachment = format_ == Format::Depth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0;
    if (texture) glFramebufferTexture2D(GL_FRAMEBUFFER, attachment, GL_TEXTURE_2D, texture, 0);
    if (colorBuffer) glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, colorBuffer);
    if (depthBuffer)
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depthBuffer);
    if (format_ == Format::Depth) {
        unsigned noBuffer = GL_NONE;
        glDrawBuffers(1, &noBuffer);
        glReadBuffer(GL_NONE);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        Log::Error("a picture of " + std::to_string(width_) + " x " + std::to_string(height_) +
                   " can't be drawn into");
    return framebufferName;
}

void RenderTexture::Create() {
    if (handle_ || !Display::Current()) return;
    int previousFramebuffer = 0; // another target may be in the middle of being drawn, so it must stay bound
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &previousFramebuffer);
    unsigned graphicsName = 0;
    glGenTextures(1, &graphicsName);
    handle_ = graphicsName;
    areSamplingSettingsStale_ = true;
    glBindTexture(GL_TEXTURE_2D, handle_);
    switch (format_) {
    case Format::Color: glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width_, height_); break;
    case Format::Opaque: glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGB8, width_, height_); break;
    case Format::Depth: glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, width_, height_); break;
    }
    if (format_ == Format::Depth) {
        framebuffer_ = MakeFramebuffer(handle_, 0, 0);
    } else {
        glGenRenderbuffers(1, &graphicsName);
        depthBuffer_ = graphicsName;
        glBindRenderbuffer(GL_RENDERBUFFER, depthBuffer_);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width_, height_);
        framebuffer_ = MakeFramebuffer(handle_, 0, depthBuffer_);
        constexpr float kTransparent[4] = {};
        const bool hasScissor = glIsEnabled(GL_SCISSOR_TEST);
        glDisable(GL_SCISSOR_TEST);
        glClearBufferfv(GL_COLOR, 0, kTransparent);
        if (hasScissor) glEnable(GL_SCISSOR_TEST);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(previousFramebuffer));
}

void RenderTexture::CreateMultisampleBuffers(int samples) {
    if (multisampleFramebuffer_ && multisampleCount_ == samples) return;
    ReleaseMultisampleBuffers();
    multisampleCount_ = samples;
    int maxSamples = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &maxSamples);
    samples = std::min(samples, maxSamples);
    unsigned bufferNames[2];
    glGenRenderbuffers(2, bufferNames);
    multisampleColor_ = bufferNames[0];
    multisampleDepth_ = bufferNames[1];
    glBindRenderbuffer(GL_RENDERBUFFER, multisampleColor_);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format_ == Format::Opaque ? GL_RGB8 : GL_RGBA8,
                                     width_, height_);
    glBindRenderbuffer(GL_RENDERBUFFER, multisampleDepth_);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, width_, height_);
    multisampleFramebuffer_ = MakeFramebuffer(0, multisampleColor_, multisampleDepth_);
}

void RenderTexture::Release() {
    if (handle_) glDeleteTextures(1, handle_.Address());
    if (framebuffer_) glDeleteFramebuffers(1, framebuffer_.Address());
    if (depthBuffer_) glDeleteRenderbuffers(1, depthBuffer_.Address());
    for (GraphicsName* name : {&handle_, &framebuffer_, &depthBuffer_}) *name = 0;
    ReleaseMultisampleBuffers();
}

void RenderTexture::ReleaseMultisampleBuffers() {
    if (multisampleFramebuffer_) glDeleteFramebuffers(1, multisampleFramebuffer_.Address());
    for (GraphicsName* name : {&multisampleColor_, &multisampleDepth_})
        if (*name) glDeleteRenderbuffers(1, name->Address());
    for (GraphicsName* name : {&multisampleFramebuffer_, &multisampleColor_, &multisampleDepth_}) *name = 0;
    hasUnresolvedSamples_ = false;
}

void RenderTexture::Resize(int width, int height) {
    if (width == width_ && height == height_) return;
    Release();
    width_ = std::max(width, 1);
    height_ = std::max(height, 1);
}

void RenderTexture::SetSamples(int samples) {
    if (samples == defaultSamples_) return;
    Resolve();
    defaultSamples_ = std::max(samples, 1);
}

unsigned RenderTexture::Handle() {
    Create();
    return handle_;
}

unsigned RenderTexture::Framebuffer(int samples) {
    Create();
    ++drawingCount_;
    if (!samples) samples = defaultSamples_;
    if (samples != multisampleCount_) Resolve();
    if (samples == 1 || format_ == Format::Depth) return framebuffer_;
    CreateMultisampleBuffers(samples);
    hasUnresolvedSamples_ = true;
    return multisampleFramebuffer_;
}

unsigned RenderTexture::ReadFramebuffer() {
    Create();
    ++drawingCount_;
    return framebuffer_;
}

void RenderTexture::Resolve() {
    if (!hasUnresolvedSamples_) return;
    hasUnresolvedSamples_ = false;
    if (!multisampleFramebuffer_) return; // lost with its display
    glBindFramebuffer(GL_READ_FRAMEBUFFER, multisampleFramebuffer_);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer_);
    glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Picture RenderTexture::Read() {
    Picture image(width_, height_);
    if (!Display::Current() || format_ == Format::Depth) return image;
    Resolve();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, ReadFramebuffer());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, image.rgba.data());
    return image;
}

} // namespace engine
