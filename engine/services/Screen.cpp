#include "engine/services/Screen.h"

#include <SDL.h>

namespace engine {

namespace {
struct State {
    int width = 1280, height = 720;
    Rect safe; // empty: all of it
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

Rect Screen::SafeArea() {
    if (state.safe.width > 0) return state.safe;
    return {0, 0, static_cast<float>(state.width), static_cast<float>(state.height)};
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
void Screen::SetSafeArea(Rect area) {
    state.safe = area;
}
void Screen::SetOrientation(ScreenOrientation orientation) {
    state.orientation = orientation;
}

} // namespace engine
