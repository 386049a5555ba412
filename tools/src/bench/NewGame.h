// The game as a new player finds it, in its first window.
#pragma once

#include <stdexcept>

#include <epoxy/gl.h>

#include "engine/assets/Assets.h"
#include "engine/frame/Runtime.h"
#include "engine/render/Display.h"
#include "engine/services/Screen.h"
#include "engine/services/Settings.h"
#include "game/start/StartUp.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/bench/DataFolder.h"
#include "tools/src/shared/NoOffers.h"

namespace game {

class NewGame {
  public:
    explicit NewGame(int width = 270, int height = 135) {
        Settings::Set("log", "off");
        Screen::Resized(width, height);
        Display::Open({.width = width, .height = height, .offscreen = true});
        Assets::OpenAll("build/package");
        StartGame();
        for (int i = 0; i < 1000 && !Ready(); ++i) runtime.Step();
        if (!Ready()) throw std::runtime_error("the game doesn't start");
        NoOffers();
    }
    ~NewGame() { Display::Close(); }

    bool Ready() const { return windows.currentUI() && !windows.IsFreezeUI(); }
    void Frame() {
        runtime.Step();
        glFinish();
    }
    // Made, filled and seen: three frames.
    void Open(WinName window, const WinArgs& args = {}) {
        windows.PopupWin(window, OpenFlag::Popup, args);
        for (int i = 0; i < 3; ++i) Frame();
    }

    const DataFolder folder;
    Runtime runtime;
    UIController& windows = UIController::Instance();
};

} // namespace game
