#include "engine/input/Density.h"

#include <SDL.h>

namespace engine {

float DotsPerInch() {
    float dotsPerInch = 0;
    return SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetDisplayDPI(0, nullptr, &dotsPerInch, nullptr) == 0
               ? dotsPerInch
               : 0;
}

} // namespace engine
