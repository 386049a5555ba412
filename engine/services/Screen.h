// The screen the game is shown on, in pixels. The window keeps it up to date; off screen it is the size of
// the pictures.
#pragma once

#include "engine/base/Math.h"
#include "engine/reflect/Type.h"

namespace engine {

REFLECT_ENUM(ScreenOrientation, Unknown, Portrait, PortraitUpsideDown, Landscape, LandscapeRight)

class Screen {
  public:
    static int Width();
    static int Height();
    static ScreenOrientation Orientation(); // Landscape: the cut-out is on the left

    // Seconds without a touch until the screen goes dark; -1: never, -2: as the device has it.
    static void SetSleepTimeout(int seconds);

    // A phone draws with this many pixels and fills its screen with them; a desktop's window keeps its own
    // size.
    static void SetResolution(int width, int height);

    // ---- For the window ----
    static void Resized(int width, int height);
    static void SetOrientation(ScreenOrientation orientation);
    static void TellFocus(bool focus); // without it, the screen may go dark as the device has it
};

} // namespace engine
