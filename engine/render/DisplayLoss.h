// The display can go away under a window: somebody logs out.
#pragma once

struct SDL_Window;

namespace engine {

// X would end the program in the middle of a frame then. From now on it only tells.
void OutliveDisplay(SDL_Window* window);
bool DisplayIsLost(); // nothing may be asked of the window any more

} // namespace engine
