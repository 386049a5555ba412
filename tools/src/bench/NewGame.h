// The game as a new player finds it, in its first window.
#pragma once

#include <epoxy/gl.h>

#include "engine/render/Display.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/bench/DataFolder.h"
#include "tools/src/shared/NoOffers.h"
#include "tools/src/shared/RealGame.h"

namespace game {

class NewGame {
  public:
    explicit NewGame(int width = 270, int height = 135)
        : game_({.folder = folder_.path,
                 .run = {.width = width, .height = height, .offscreen = true, .speed = 0, .seed = 1}}) {
        Display::Open({.width = width, .height = height, .offscreen = true});
        NoOffers();
    }

    void Frame() {
        runtime.Step();
        glFinish();
    }
    // Made, filled and seen: three frames.
    void Open(WinName window, const WinArgs& args = {}) {
        windows.PopupWin(window, OpenFlag::Popup, args);
        for (int i = 0; i < 3; ++i) Frame();
    }

  private:
    const DataFolder folder_;
    RealGame game_;

  public:
    Runtime& runtime = game_.program.runtime;
    UIController& windows = UIController::Instance();
};

} // namespace game
