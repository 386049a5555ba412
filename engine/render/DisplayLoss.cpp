#include "engine/render/DisplayLoss.h"

#include <SDL.h>
#include <SDL_syswm.h> // defines many short names of Xlib, so only this file includes it
#include <poll.h>

namespace engine {

namespace {
volatile bool isLost = false;
pollfd compositor{.fd = -1, .events = 0, .revents = 0}; // its socket; `poll` reports when it is closed

void WatchCompositor(wl_display* display) {
    void* library = SDL_LoadObject("libwayland-client.so.0"); // already loaded by SDL
    auto socketOf = reinterpret_cast<int (*)(wl_display*)>(SDL_LoadFunction(library, "wl_display_get_fd"));
    if (socketOf) compositor.fd = socketOf(display);
}
} // namespace

void SurviveDisplayLoss(SDL_Window* window) {
    isLost = false;
    compositor.fd = -1;
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info)) return;
    if (info.subsystem == SDL_SYSWM_WAYLAND) WatchCompositor(info.info.wl.display);
    if (info.subsystem != SDL_SYSWM_X11) return;
    void* library = SDL_LoadObject("libX11.so.6"); // already loaded by SDL
    auto onError =
        reinterpret_cast<decltype(&XSetIOErrorHandler)>(SDL_LoadFunction(library, "XSetIOErrorHandler"));
    auto onExit = reinterpret_cast<decltype(&XSetIOErrorExitHandler)>(
        SDL_LoadFunction(library, "XSetIOErrorExitHandler")); // missing in old versions
    if (!onError || !onExit) return;
    onError([](::Display*) { return 0; });
    onExit(info.info.x11.display, [](::Display*, void*) { isLost = true; }, nullptr);
}

bool DisplayIsLost() {
    if (SDL_WasInit(SDL_INIT_VIDEO) && poll(&compositor, 1, 0) > 0) isLost = true;
    return isLost;
}

} // namespace engine
