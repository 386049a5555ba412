// Lets the game end properly after it has lost the connection to the X server or the Wayland compositor, for
// example when the player logs out.
#pragma once

struct SDL_Window;

namespace engine {

// From now on, losing the connection only changes `DisplayIsLost`. By default, Xlib ends the program, and SDL
// waits for a lost Wayland compositor for ever.
void SurviveDisplayLoss(SDL_Window* window);
bool DisplayIsLost(); // if true, the window must not be used any more

} // namespace engine
