#include "engine/render/pictures/RenderTexture.h"

#include <algorithm>

#include <epoxy/gl.h>

#include "engine/base/Log.h"
#include "engine/render/Display.h"

namespace engine {

RenderTexture::RenderTexture(int width, int height, int samples, Format format)
    : samples_(std::max(samples, 1)), format_(format) {
    width_ = std::max(width, 1);
    height_ = std::max(height, 1);
}

RenderTexture::~RenderTexture() {
    Release();
}

unsigned RenderTexture::MakeFramebuffer(unsigned texture, unsigned color, unsigned depth) {
    unsigned name = 0;
    glGenFramebuffers(1, &name);
    glBindFramebuffer(GL_FRAMEBUFFER, name);
    unsigned place = format_ == Format::Depth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0;
    if (texture) glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, texture, 0);
    if (color) glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, color);
    if (depth) glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
    if (format_ == Format::Depth) {
        unsigned none = GL_NONE;
        glDrawBuffers(1, &none);
        glReadBuffer(GL_NONE);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        Log::Error("a picture of " + std::to_string(width_) + " x " + std::to_string(height_) +
                   " can't be drawn into");
    return name;
}

void RenderTexture::Create() {
    if (handle_ || !Display::Current()) return;
    int busy = 0; // another target may be in the middle of being drawn, so it must stay bound
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &busy);
    unsigned name = 0;
    glGenTextures(1, &name);
    handle_ = name;
    samplingStale_ = true;
    glBindTexture(GL_TEXTURE_2D, handle_);
    switch (format_) {
    case Format::Color: glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width_, height_); break;
    case Format::Opaque: glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGB8, width_, height_); break;
    case Format::Depth: glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, width_, height_); break;
    }
    if (format_ == Format::Depth) {
        framebuffer_ = MakeFramebuffer(handle_, 0, 0);
    } else {
        glGenRenderbuffers(1, &name);
        depth_ = name;
        glBindRenderbuffer(GL_RENDERBUFFER, depth_);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width_, height_);
        framebuffer_ = MakeFramebuffer(handle_, 0, depth_);
        constexpr float kEmpty[4] = {};
        const bool isCut = glIsEnabled(GL_SCISSOR_TEST);
        glDisable(GL_SCISSOR_TEST);
        glClearBufferfv(GL_COLOR, 0, kEmpty);
        if (isCut) glEnable(GL_SCISSOR_TEST);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(busy));
}

void RenderTexture::MakeMultisampled(int samples) {
    if (smoothFramebuffer_ && smoothSamples_ == samples) return;
    ReleaseMultisampled();
    smoothSamples_ = samples;
    int most = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    samples = std::min(samples, most);
    unsigned names[2];
    glGenRenderbuffers(2, names);
    smoothColor_ = names[0];
    smoothDepth_ = names[1];
    glBindRenderbuffer(GL_RENDERBUFFER, smoothColor_);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format_ == Format::Opaque ? GL_RGB8 : GL_RGBA8,
                                     width_, height_);
    glBindRenderbuffer(GL_RENDERBUFFER, smoothDepth_);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, width_, height_);
    smoothFramebuffer_ = MakeFramebuffer(0, smoothColor_, smoothDepth_);
}

void RenderTexture::Release() {
    if (handle_) glDeleteTextures(1, handle_.Address());
    if (framebuffer_) glDeleteFramebuffers(1, framebuffer_.Address());
    if (depth_) glDeleteRenderbuffers(1, depth_.Address());
    for (GraphicsName* name : {&handle_, &framebuffer_, &depth_}) *name = 0;
    ReleaseMultisampled();
}

void RenderTexture::ReleaseMultisampled() {
    if (smoothFramebuffer_) glDeleteFramebuffers(1, smoothFramebuffer_.Address());
    for (GraphicsName* name : {&smoothColor_, &smoothDepth_})
        if (*name) glDeleteRenderbuffers(1, name->Address());
    for (GraphicsName* name : {&smoothFramebuffer_, &smoothColor_, &smoothDepth_}) *name = 0;
    drawn_ = false;
}

void RenderTexture::Resize(int width, int height) {
    if (width == width_ && height == height_) return;
    Release();
    width_ = std::max(width, 1);
    height_ = std::max(height, 1);
}

void RenderTexture::SetSamples(int samples) {
    if (samples == samples_) return;
    Resolve();
    samples_ = std::max(samples, 1);
}

unsigned RenderTexture::Handle() {
    Create();
    return handle_;
}

unsigned RenderTexture::Framebuffer(int samples) {
    Create();
    ++drawings_;
    if (!samples) samples = samples_;
    if (samples != smoothSamples_) Resolve();
    if (samples == 1 || format_ == Format::Depth) return framebuffer_;
    MakeMultisampled(samples);
    drawn_ = true;
    return smoothFramebuffer_;
}

unsigned RenderTexture::ReadFramebuffer() {
    Create();
    ++drawings_;
    return framebuffer_;
}

void RenderTexture::Resolve() {
    if (!drawn_) return;
    drawn_ = false;
    if (!smoothFramebuffer_) return; // lost with its display
    glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothFramebuffer_);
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
