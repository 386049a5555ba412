// The display can go away under a window: somebody logs out.
#pragma once

struct SDL_Window;

namespace engine {

// X would end the program in the middle of a frame then, and for Wayland, SDL would wait there for ever. From
// now on they only tell.
void OutliveDisplay(SDL_Window* window);
bool DisplayIsLost(); // nothing may be asked of the window any more

} // namespace engine
