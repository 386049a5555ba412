// The canvas in numbers: 1080 high on wide screens, 2160 wide on others, and its width that no notch takes.
#pragma once

#include "engine/ui/Canvas.h"
#include "game/core/Common.h"

namespace game {

class RootCanvas : public engine::Component {
  public:
    static Ref<RootCanvas> Instance() { return instance_; }
    // Known from the start, and computed anew at its end, when the phone has told of its notch, and whenever
    // a window was given another shape.
    static inline float Width = 0, Height = 0, SafeWidth = 0;

    Ref<Canvas> CurrentCanvas;
    void ResetCanvas();
    // What the canvas measures on another screen.
    static Vector2 SizeFor(float screenWidth, float screenHeight);
    static void Compute(float screenWidth, float screenHeight, float safeWidth, float safeHeight);

    void OnCreated() override;
    void OnUpdate() override;
    REFLECT(RootCanvas, engine::Component)

  private:
    static inline Ref<RootCanvas> instance_;
    Vector2 screen_{0}; // that the numbers are of
};

// Makes the canvas follow the screen's height where the screen is wider than 2:1, else its width: also when a
// window is given another shape.
class CanvasFiter : public engine::Component {
  public:
    static Ref<CanvasFiter> Instance() { return instance_; }
    void ResetCanvasFiter();

    void OnCreated() override { instance_ = this; }
    void OnStarted() override { ResetCanvasFiter(); }
    REFLECT(CanvasFiter, engine::Component)

  private:
    static inline Ref<CanvasFiter> instance_;
};

} // namespace game
