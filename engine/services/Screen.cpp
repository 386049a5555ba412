#include "engine/services/Screen.h"

#include <SDL.h>

namespace engine {

namespace {
struct State {
    int width = 1280, height = 720;
    ScreenOrientation orientation = ScreenOrientation::Landscape;
    bool isKeptOn = false, hasFocus = true;
};
State state;

void UpdateScreenSaver() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (state.isKeptOn && state.hasFocus)
        SDL_DisableScreenSaver();
    else
        SDL_EnableScreenSaver();
}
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
    state.isKeptOn = seconds == -1;
    UpdateScreenSaver();
}

void Screen::SetResolution(int, int) {}

void Screen::Resized(int width, int height) {
    state.width = width;
    state.height = height;
}
void Screen::SetOrientation(ScreenOrientation orientation) {
    state.orientation = orientation;
}
void Screen::TellFocus(bool hasFocus) {
    state.hasFocus = hasFocus;
    UpdateScreenSaver();
}

} // namespace engine
