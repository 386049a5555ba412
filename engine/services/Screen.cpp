#include "engine/services/Screen.h"

#include <SDL.h>

namespace engine {

namespace {
struct State {
    int width = 1280, height = 720;
    ScreenOrientation orientation = ScreenOrientation::Landscape;
    bool isKeptOn = false, hasFocus = true;
};
State screenState;

void UpdateScreenSaver() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (screenState.isKeptOn && screenState.hasFocus)
        SDL_DisableScreenSaver();
    else
        SDL_EnableScreenSaver();
}
} // namespace

int Screen::Width() {
    return screenState.width;
}
int Screen::Height() {
    return screenState.height;
}
ScreenOrientation Screen::Orientation() {
    return screenState.orientation;
}

void Screen::SetSleepTimeout(int seconds) {
    screenState.isKeptOn = seconds == -1;
    UpdateScreenSaver();
}

void Screen::SetResolution(int, int) {}

void Screen::Resized(int width, int height) {
    screenState.width = width;
    screenState.height = height;
}
void Screen::SetOrientation(ScreenOrientation orientation) {
    screenState.orientation = orientation;
}
void Screen::TellFocus(bool hasFocus) {
    screenState.hasFocus = hasFocus;
    UpdateScreenSaver();
}

} // namespace engine
