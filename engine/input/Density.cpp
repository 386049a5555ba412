#include "engine/input/Density.h"

#include <SDL.h>

namespace engine {

float DotsPerInch() {
    float dots = 0;
    return SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetDisplayDPI(0, nullptr, &dots, nullptr) == 0 ? dots : 0;
}

} // namespace engine
