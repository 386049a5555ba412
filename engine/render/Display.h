// The surface that the game is drawn on: a window, or memory on a machine without a display.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/render/pictures/Picture.h"

union SDL_Event;
struct SDL_Window;

namespace engine {

class RenderTexture;

class Display {
  public:
    struct Options {
        int width = 1280, height = 720;
        bool grows = false; // with a screen of more than 1920x1080, for which its size is meant
        std::string title;
        bool offscreen = false; // needs no display at all; the pictures are the same
        bool fullscreen = false;
        std::string icon = {}; // a picture file: the window's
    };

    // One at a time. Throws std::runtime_error with the reason when there is nothing to draw on; a caller
    // that asked for a window may then ask for an off-screen one.
    static Display& Open(const Options& options);
    static void Close();
    static Display* Current(); // null while none is open: then nothing is drawn, and everything else goes on
    ~Display();

    // Of the picture, in pixels. A window stretches it when it is larger than `LimitWidth` allows.
    int Width() const { return width_; }
    int Height() const { return height_; }
    void Resize(int width, int height); // the window, or the picture without one
    void LimitWidth(int most);          // 0: as the window is

    void SetFullscreen(bool on);
    bool Fullscreen() const { return fullscreen_; }

    // Hands on what the window heard: input, focus, the wish to close. Its size is followed already.
    void TakeEvents(const std::function<void(const SDL_Event&)>& listener);

    // While it rests, frames go by undrawn: an off-screen run needs only those of which it takes a picture.
    bool resting = false;
    static bool Draws() { return Current() && !Current()->resting; }

    // What cameras without a target draw into. `Swap` shows it.
    RenderTexture& Screen() { return *screen_; }
    void SetSamples(int samples); // a pixel
    void Swap();
    bool ShowsLast() const; // what was swapped is still there to see
    Picture Read();
    bool SavePicture(const std::string& path) { return Read().Save(path); }

    SDL_Window* Window() const { return window_; }

  private:
    Display() = default;
    void OpenWindow(const Options& options);
    void OpenMemory();
    void FitScreen();

    int windowWidth_ = 0, windowHeight_ = 0, width_ = 0, height_ = 0, mostWidth_ = 0;
    int missing_ = 1; // pictures, until the last one is surely there to see
    bool fullscreen_ = false;
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    std::unique_ptr<RenderTexture> screen_;
};

} // namespace engine
