// The size and orientation of the screen, in pixels. The window keeps it up to date. Without a window, it is
// the size of the rendered pictures.
#pragma once

#include "engine/base/Math.h"
#include "engine/reflect/Type.h"

namespace engine {

REFLECT_ENUM(ScreenOrientation, Unknown, Portrait, PortraitUpsideDown, Landscape, LandscapeRight)

class Screen {
  public:
    static int Width();
    static int Height();
    static ScreenOrientation Orientation(); // Landscape = the notch is on the left

    // Sets how many seconds without input pass until the screen turns off. -1 = never, -2 = the device's own
    // setting. A desktop treats all values but -1 as -2.
    static void SetSleepTimeout(int seconds);

    // Sets the rendering resolution on a phone. Does nothing on a desktop.
    static void SetResolution(int width, int height);

    // ---- For the window ----
    static void Resized(int width, int height);
    static void SetOrientation(ScreenOrientation orientation);
    static void TellFocus(bool hasFocus); // without focus, the device's own sleep timeout applies
};

} // namespace engine
