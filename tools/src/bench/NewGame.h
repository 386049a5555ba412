// Starts the game and draws its frames. It opens with the tutorial or, once that is over, with the main
// screen.
#pragma once

#include <epoxy/gl.h>

#include "engine/render/Display.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/bench/DataFolder.h"
#include "tools/src/shared/NoOffers.h"
#include "tools/src/shared/RealGame.h"

namespace game {

class NewGame {
  public:
    enum class Guide { Ahead, Over };
    explicit NewGame(int width = 270, int height = 135, Guide guide = Guide::Ahead)
        : game_({.folder = guide == Guide::Over ? FinishGuideIn(folder_) : folder_.path,
                 .run = {.width = width, .height = height, .offscreen = true, .speed = 0, .seed = 1}}) {
        Display::Open({.width = width, .height = height, .offscreen = true});
        NoOffers();
    }

    void RunFrame() {
        runtime.Step();
        glFinish();
    }
    // Takes three frames: to create the window, to fill it and to show it.
    void Open(WinName window, const WinArgs& args = {}) {
        windows.PopupWin(window, OpenFlag::Popup, args);
        for (int i = 0; i < 3; ++i) RunFrame();
    }

  private:
    static const std::string& FinishGuideIn(const DataFolder& folder) {
        const RealGame game({.folder = folder.path});
        CultivateSystem::Instance().hunterGuideSystam->GuideEnd();
        return folder.path;
    }

    const DataFolder folder_;
    RealGame game_;

  public:
    Runtime& runtime = game_.program.runtime;
    UIController& windows = UIController::Instance();
};

} // namespace game
