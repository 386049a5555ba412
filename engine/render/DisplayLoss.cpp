#include "engine/render/DisplayLoss.h"

#include <SDL.h>
#include <SDL_syswm.h> // defines many short names of Xlib, so only this file includes it
#include <poll.h>

namespace engine {

namespace {
volatile bool isDisplayLost = false;
pollfd compositorSocket{.fd = -1, .events = 0, .revents = 0}; // `poll` reports when it is closed

void StoreCompositorSocket(wl_display* display) {
    void* library = SDL_LoadObject("libwayland-client.so.0"); // already loaded by SDL
    auto getSocket = reinterpret_cast<int (*)(wl_display*)>(SDL_LoadFunction(library, "wl_display_get_fd"));
    if (getSocket) compositorSocket.fd = getSocket(display);
}
} // namespace

void SurviveDisplayLoss(SDL_Window* window) {
    isDisplayLost = false;
    compositorSocket.fd = -1;
    SDL_SysWMinfo windowInfo;
    SDL_VERSION(&windowInfo.version);
    if (!SDL_GetWindowWMInfo(window, &windowInfo)) return;
    if (windowInfo.subsystem == SDL_SYSWM_WAYLAND) StoreCompositorSocket(windowInfo.info.wl.display);
    if (windowInfo.subsystem != SDL_SYSWM_X11) return;
    void* library = SDL_LoadObject("libX11.so.6"); // already loaded by SDL
    auto setErrorHandler =
        reinterpret_cast<decltype(&XSetIOErrorHandler)>(SDL_LoadFunction(library, "XSetIOErrorHandler"));
    auto setExitHandler = reinterpret_cast<decltype(&XSetIOErrorExitHandler)>(
        SDL_LoadFunction(library, "XSetIOErrorExitHandler")); // missing in old versions
    if (!setErrorHandler || !setExitHandler) return;
    setErrorHandler([](::Display*) { return 0; });
    setExitHandler(windowInfo.info.x11.display, [](::Display*, void*) { isDisplayLost = true; }, nullptr);
}

bool DisplayIsLost() {
    if (SDL_WasInit(SDL_INIT_VIDEO) && poll(&compositorSocket, 1, 0) > 0) isDisplayLost = true;
    return isDisplayLost;
}

} // namespace engine
