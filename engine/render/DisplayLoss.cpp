#include "engine/render/DisplayLoss.h"

#include <SDL.h>
#include <SDL_syswm.h> // with all of X's short names: hence a file of its own

namespace engine {

namespace {
volatile bool isLost = false;
}

void OutliveDisplay(SDL_Window* window) {
    isLost = false;
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    void* library = SDL_LoadObject("libX11.so.6"); // the window has it open already
    auto onError =
        reinterpret_cast<decltype(&XSetIOErrorHandler)>(SDL_LoadFunction(library, "XSetIOErrorHandler"));
    auto onExit = reinterpret_cast<decltype(&XSetIOErrorExitHandler)>(
        SDL_LoadFunction(library, "XSetIOErrorExitHandler")); // older ones lack it, and end the program
    if (!onError || !onExit) return;
    onError([](::Display*) { return 0; });
    onExit(info.info.x11.display, [](::Display*, void*) { isLost = true; }, nullptr);
}

bool DisplayIsLost() {
    return isLost;
}

} // namespace engine
