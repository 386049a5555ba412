#include "engine/services/Screen.h"

#include <SDL.h>

namespace engine {

namespace {
struct State {
    int width = 1280, height = 720;
    ScreenOrientation orientation = ScreenOrientation::Landscape;
};
State state;
} // namespace

int Screen::Width() {
    return state.width;
}
int Screen::Height() {
    return state.height;
}
ScreenOrientation Screen::Orientation() {
    return state.orientation;
}

void Screen::SetSleepTimeout(int seconds) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (seconds == -1)
        SDL_DisableScreenSaver();
    else
        SDL_EnableScreenSaver();
}

void Screen::SetResolution(int, int) {}

void Screen::Resized(int width, int height) {
    state.width = width;
    state.height = height;
}
void Screen::SetOrientation(ScreenOrientation orientation) {
    state.orientation = orientation;
}

} // namespace engine
