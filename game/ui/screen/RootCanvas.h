// The size of the root canvas in canvas units, and the width that the notch leaves free. The canvas is 1080
// high if the screen is at least twice as wide as high; otherwise it is 2160 wide.
//
// These numbers always count the longer side of the screen as its width. In a portrait window, the real
// canvas is higher.
#pragma once

#include "engine/ui/Canvas.h"
#include "game/core/Common.h"

namespace game {

class RootCanvas : public Component {
  public:
    static Ref<RootCanvas> Instance() { return instance_; }
    // Set when the canvas is created. Updated at the end of the start-up, when the notch is known, and
    // whenever the window is resized.
    static inline float Width = 0, Height = 0, SafeWidth = 0;

    Ref<Canvas> CurrentCanvas;
    void ResetCanvas();
    // Returns the size that the canvas would have on a screen of that size.
    static Vector2 SizeFor(float screenWidth, float screenHeight);
    static void Compute(float screenWidth, float screenHeight, float safeWidth, float safeHeight);

    void OnCreated() override;
    void OnUpdate() override;
    REFLECT(RootCanvas, Component)

  private:
    static inline Ref<RootCanvas> instance_;
    Vector2 screenSize_{0}; // size of the screen for which the numbers above were computed
};

// Scales the canvas so that the whole design of 2160 x 1080 units fits, also after the window is resized.
class CanvasFiter : public Component {
  public:
    static Ref<CanvasFiter> Instance() { return instance_; }
    void ResetCanvasFiter();

    void OnCreated() override { instance_ = this; }
    void OnStarted() override { ResetCanvasFiter(); }
    REFLECT(CanvasFiter, Component)

  private:
    static inline Ref<CanvasFiter> instance_;
};

} // namespace game
