#include "engine/render/Display.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <vector>

#include <SDL.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>
#include <stdlib.h>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/render/DisplayLoss.h"
#include "engine/render/GraphicsName.h"
#include "engine/render/pictures/RenderTexture.h"
#include "engine/services/Hardware.h"

namespace engine {

namespace {
std::unique_ptr<Display> currentDisplay;
EGLDisplay offscreenDisplay = EGL_NO_DISPLAY;

[[noreturn]] void ThrowNoDisplay(const std::string& reason) {
    throw std::runtime_error("no display: " + reason);
}
} // namespace

Display& Display::Open(const Options& options) {
    if (currentDisplay) throw std::logic_error("a display is open already");
    std::unique_ptr<Display> display(new Display);
    display->windowWidth_ = std::max(options.width, 1);
    display->windowHeight_ = std::max(options.height, 1);
    if (options.offscreen)
        display->OpenOffscreen();
    else
        display->OpenWindow(options);
    ++GraphicsName::currentDisplayId;
    currentDisplay = std::move(display);
    currentDisplay->screenTexture_ = std::make_unique<RenderTexture>(1, 1);
    currentDisplay->FitScreenToWindow();

    Hardware& hardware = Hardware::This();
    auto glString = [](GLenum name) { return std::string(reinterpret_cast<const char*>(glGetString(name))); };
    hardware.graphicsApi = glString(GL_VERSION);
    hardware.graphicsName = glString(GL_RENDERER);
    hardware.graphicsVendor = glString(GL_VENDOR);
    for (const char* rendererName : {"llvmpipe", "softpipe", "SwiftShader"})
        hardware.softwareRendering |= hardware.graphicsName.find(rendererName) != std::string::npos;
    GLint graphicsMemoryKilobytes = 0;
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info"))
        glGetIntegerv(GL_GPU_MEMORY_INFO_TOTAL_AVAILABLE_MEMORY_NVX, &graphicsMemoryKilobytes);
    // Cards that don't report their memory usually have none of their own. Their drivers use up to half of
    // the main memory.
    hardware.graphicsMemoryMegabytes = hardware.softwareRendering    ? 0
                                       : graphicsMemoryKilobytes > 0 ? graphicsMemoryKilobytes / 1024
                                                                     : hardware.memoryMegabytes / 2;

    // Makes the driver compile its code for resolving samples. That takes several frames, which would be
    // noticed when the player first opens the scope.
    RenderTexture warmUpTexture(3, 3, 4);
    warmUpTexture.Framebuffer();
    warmUpTexture.Resolve();
    return *currentDisplay;
}

void Display::Close() {
    currentDisplay.reset();
}

Display* Display::Current() {
    return currentDisplay.get();
}

static void SetIcon(SDL_Window* window, Picture picture) {
    std::vector<uint8_t> pixels; // the top row first
    const size_t rowBytes = static_cast<size_t>(picture.width) * 4;
    for (int y = picture.height - 1; y >= 0; --y)
        pixels.insert(pixels.end(), picture.At(0, y), picture.At(0, y) + rowBytes);
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(
        pixels.data(), picture.width, picture.height, 32, static_cast<int>(rowBytes), SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

// Sets the program's name for the desktop, which shows it in its list of windows, and in its list of programs
// that keep the screen on.
static void SetAppName(const char* name) {
    SDL_SetHint(SDL_HINT_APP_NAME, name);
    setenv("SDL_VIDEO_X11_WMCLASS", name, 0);
    setenv("SDL_VIDEO_WAYLAND_WMCLASS", name, 0);
}

void Display::OpenWindow(const Options& options) {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
        ThrowNoDisplay("neither X nor Wayland is running");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // otherwise, touches also arrive as mouse events
    if (!options.title.empty()) SetAppName(options.title.c_str());
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1"); // the input method shows unfinished words itself
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) ThrowNoDisplay(SDL_GetError());
    // If neither X nor Wayland answers, SDL falls back to a driver whose windows are invisible.
    std::string videoDriver = SDL_GetCurrentVideoDriver();
    if (videoDriver == "offscreen" || videoDriver == "dummy" || videoDriver == "evdev") {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        ThrowNoDisplay("neither X nor Wayland answers");
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    if (SDL_Rect screenBounds; options.grows && SDL_GetDisplayBounds(0, &screenBounds) == 0) {
        const double windowScale = std::max(std::min(screenBounds.w / 1920.0, screenBounds.h / 1080.0), 1.0);
        windowWidth_ = static_cast<int>(windowWidth_ * windowScale);
        windowHeight_ = static_cast<int>(windowHeight_ * windowScale);
    }
    isFullscreen_ = options.fullscreen;
    Uint32 windowFlags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (isFullscreen_ ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    window_ = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                               windowWidth_, windowHeight_, windowFlags);
    if (window_) glContext_ = SDL_GL_CreateContext(window_);
    if (!glContext_) {
        std::string reason = SDL_GetError();
        if (window_) SDL_DestroyWindow(window_);
        window_ = nullptr;
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        ThrowNoDisplay(reason);
    }
    if (const auto iconBytes = options.icon.empty() ? std::nullopt : ReadFile(options.icon))
        SetIcon(window_, Picture::Read(*iconBytes));
    SurviveDisplayLoss(window_);
    SDL_GL_SetSwapInterval(1);
    SDL_GL_GetDrawableSize(window_, &windowWidth_, &windowHeight_);
}

void Display::OpenOffscreen() {
    offscreenDisplay = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (offscreenDisplay == EGL_NO_DISPLAY || !eglInitialize(offscreenDisplay, nullptr, nullptr))
        ThrowNoDisplay("the graphics library can't draw into memory");
    eglBindAPI(EGL_OPENGL_ES_API);
    const EGLint configAttributes[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE,
                                       EGL_PBUFFER_BIT, EGL_NONE};
    EGLConfig bestConfig = nullptr;
    EGLint configCount = 0;
    eglChooseConfig(offscreenDisplay, configAttributes, &bestConfig, 1, &configCount);
    const EGLint contextAttributes[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
    glContext_ = eglCreateContext(offscreenDisplay, configCount ? bestConfig : EGL_NO_CONFIG_KHR,
                                  EGL_NO_CONTEXT, contextAttributes);
    if (!glContext_ || !eglMakeCurrent(offscreenDisplay, EGL_NO_SURFACE, EGL_NO_SURFACE, glContext_))
        ThrowNoDisplay("the graphics library has no OpenGL ES 3");
}

Display::~Display() {
    screenTexture_.reset();
    ++GraphicsName::currentDisplayId;       // invalidates the names of all objects that outlive the display
    if (window_ && DisplayIsLost()) return; // the connection is gone, so nothing can be released
    if (window_) {
        SDL_GL_DeleteContext(glContext_);
        SDL_DestroyWindow(window_);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    } else if (glContext_) {
        eglMakeCurrent(offscreenDisplay, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(offscreenDisplay, glContext_);
        // Doesn't terminate `offscreenDisplay`, because unloading the driver would leak its memory.
    }
}

void Display::FitScreenToWindow() {
    pictureWidth_ = maxPictureWidth_ > 0 ? std::min(windowWidth_, maxPictureWidth_) : windowWidth_;
    pictureHeight_ =
        std::max(1, static_cast<int>(RoundHalfEven(1.0 * windowHeight_ * pictureWidth_ / windowWidth_)));
    screenTexture_->Resize(pictureWidth_, pictureHeight_);
}

void Display::Resize(int width, int height) {
    windowWidth_ = std::max(width, 1);
    windowHeight_ = std::max(height, 1);
    if (window_) {
        SDL_SetWindowSize(window_, windowWidth_, windowHeight_);
        SDL_GL_GetDrawableSize(window_, &windowWidth_, &windowHeight_);
    }
    FitScreenToWindow();
}

void Display::LimitWidth(int maxWidth) {
    maxPictureWidth_ = maxWidth;
    FitScreenToWindow();
}

void Display::SetSamples(int samples) {
    screenTexture_->SetSamples(samples);
}

void Display::SetFullscreen(bool isFullscreen) {
    isFullscreen_ = isFullscreen;
    if (window_) SDL_SetWindowFullscreen(window_, isFullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Display::TakeEvents(const std::function<void(const SDL_Event&)>& listener) {
    if (!window_) return;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        // The window may have been covered or resized, so the picture must be shown again. Twice, because the
        // first one after a change of size may get lost.
        if (event.type == SDL_WINDOWEVENT) requiredSwaps_ = 2;
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
            SDL_GL_GetDrawableSize(window_, &windowWidth_, &windowHeight_);
            FitScreenToWindow();
        }
        listener(event);
    }
}

bool Display::ShowsLast() const {
    return requiredSwaps_ == 0 && screenTexture_->Exists();
}

void Display::Swap() {
    requiredSwaps_ = std::max(requiredSwaps_ - 1, 0);
    screenTexture_->Resolve();
    if (!window_) {
        glFlush();
        return;
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screenTexture_->ReadFramebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, pictureWidth_, pictureHeight_, 0, 0, windowWidth_, windowHeight_,
                      GL_COLOR_BUFFER_BIT, pictureWidth_ == windowWidth_ ? GL_NEAREST : GL_LINEAR);
    if (!DisplayIsLost()) SDL_GL_SwapWindow(window_);
}

Picture Display::Read() {
    return screenTexture_->Read();
}

} // namespace engine
