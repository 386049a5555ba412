#include "engine/services/Screen.h"

#include <SDL.h>

namespace engine {

namespace {
struct State {
    int width = 1280, height = 720;
    ScreenOrientation orientation = ScreenOrientation::Landscape;
    bool staysLit = false, hasFocus = true;
};
State state;

void LightScreen() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (state.staysLit && state.hasFocus)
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
    state.staysLit = seconds == -1;
    LightScreen();
}

void Screen::SetResolution(int, int) {}

void Screen::Resized(int width, int height) {
    state.width = width;
    state.height = height;
}
void Screen::SetOrientation(ScreenOrientation orientation) {
    state.orientation = orientation;
}
void Screen::TellFocus(bool focus) {
    state.hasFocus = focus;
    LightScreen();
}

} // namespace engine
