// The surface that the game is drawn on: a window, or memory on a machine without a display.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/render/Picture.h"

union SDL_Event;
struct SDL_Window;

namespace engine {

class Display {
  public:
    struct Options {
        int width = 1280, height = 720;
        std::string title;
        bool offscreen = false; // also without any display; the pictures are the same
        bool fullscreen = false;
    };

    // One at a time. Throws std::runtime_error with the reason when there is nothing to draw on; a caller that asked
    // for a window may then ask for an off-screen one.
    static Display& Open(const Options& options);
    static void Close();
    static Display* Current(); // null while none is open: then nothing is drawn, and everything else goes on

    int Width() const { return width_; } // pixels
    int Height() const { return height_; }
    void Resize(int width, int height);
    void SetFullscreen(bool on);
    bool Fullscreen() const { return fullscreen_; }
    bool Offscreen() const { return !window_; }

    // Hands on what the window heard: input, focus, the wish to close. Size changes are followed already.
    void TakeEvents(const std::function<void(const SDL_Event&)>& listener);

    void Swap(); // shows what was drawn
    Picture Read() const; // what was drawn since the last `Swap`, or the last frame when nothing was
    bool SavePicture(const std::string& path) const { return Read().Save(path); }

    unsigned Framebuffer() const { return framebuffer_; }
    SDL_Window* Window() const { return window_; }
    ~Display();

  private:
    Display() = default;
    void OpenWindow(const Options& options);
    void OpenMemory();
    void MakeFramebuffer();

    int width_ = 0, height_ = 0;
    bool fullscreen_ = false;
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    unsigned framebuffer_ = 0, color_ = 0, depth_ = 0; // of the off-screen one
};

} // namespace engine
