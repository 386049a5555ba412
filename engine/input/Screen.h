// The picture that the player sees, in pixels.
#pragma once

#include "engine/base/Math.h"

namespace engine {

class Screen {
  public:
    static int Width();
    static int Height();
    static Vector2 Size();
    static void SetSize(int width, int height); // by the one who owns the window

    // What no notch or rounded corner hides; from the lower left corner.
    static Rect SafeArea();
    static void SetSafeArea(Rect area);
};

} // namespace engine
