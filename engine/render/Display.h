// The surface that the game draws on: a window, or a picture in memory on machines without a display.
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
        bool grows = false; // enlarges the window on screens that are larger than 1920x1080
        std::string title;
        bool offscreen = false; // draws the same pictures into memory; needs neither X nor Wayland
        bool fullscreen = false;
        std::string icon = {}; // file with the window's icon
    };

    // Opens the display; there can only be one at a time. Throws std::runtime_error with the reason if that
    // fails. A caller that wanted a window can then try an off-screen display.
    static Display& Open(const Options& options);
    static void Close();
    static Display* Current(); // null if none is open; the game then runs without drawing
    ~Display();

    // The picture's size in pixels. It is scaled up if the window is wider than `LimitWidth` allows.
    int Width() const { return pictureWidth_; }
    int Height() const { return pictureHeight_; }
    void Resize(int width, int height); // resizes the window or, off-screen, the picture
    void LimitWidth(int maxWidth);      // of the picture, in pixels; 0 = no limit

    void SetFullscreen(bool isFullscreen);
    bool Fullscreen() const { return isFullscreen_; }

    // Passes the window's events to `listener`: input, focus, close requests. The display has already adapted
    // to changes of the window's size.
    void TakeEvents(const std::function<void(const SDL_Event&)>& listener);

    // While true, frames aren't drawn: the window is hidden, or an off-screen run needs no picture.
    bool resting = false;
    static bool Draws() { return Current() && !Current()->resting; }

    // The target of all cameras that don't have their own. `Swap` shows it in the window.
    RenderTexture& Screen() { return *screenTexture_; }
    void SetSamples(int samples); // per pixel
    void Swap();
    bool ShowsLast() const; // whether the window shows the last frame, so an unchanged one can be skipped
    Picture Read();
    bool SavePicture(const std::string& path) { return Read().Save(path); }

    SDL_Window* Window() const { return window_; }

  private:
    Display() = default;
    void OpenWindow(const Options& options);
    void OpenOffscreen();
    void FitScreenToWindow();

    int windowWidth_ = 0, windowHeight_ = 0, pictureWidth_ = 0, pictureHeight_ = 0, maxPictureWidth_ = 0;
    int requiredSwaps_ = 1; // frames that must still be shown, even if nothing has changed
    bool isFullscreen_ = false;
    SDL_Window* window_ = nullptr;
    void* glContext_ = nullptr;
    std::unique_ptr<RenderTexture> screenTexture_;
};

} // namespace engine
