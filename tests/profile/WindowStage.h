// Test fixture: the real game with a new player, and a simulated game server whose answers the tests choose.
// With HUNT_PICTURES=DIR in the environment, each state is also drawn; see tests/hud/GameStage.h.
#pragma once

#include <chrono>

#include "engine/base/Log.h"
#include "engine/services/Preferences.h"
#include "engine/services/Web.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/Button.h"
#include "game/core/ConstKey.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/hud/HunterFace.h"
#include "game/player/Player.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/progression/rank/NewcomerTiers.h"
#include "tests/hud/HuntStage.h"

struct WindowStage : HuntStage {
    WindowStage() { engine::Preferences().SetText(game::ConstKey::PlayerServerUID, "40817263"); }

    static game::UIController& Windows() { return game::UIController::Instance(); }
    static game::WinName CurrentWindow() {
        return Windows().currentUI() ? Windows().currentUI()->winName() : game::WinName::None;
    }

    // Opens a window and waits until it accepts touches.
    engine::Ref<game::UIViewBase> OpenWindow(game::WinName window, const game::WinArgs& args = {}) {
        game::UIController::Instance().OpenWin(window, game::OpenFlag::Ignore, args);
        WaitUntilReady();
        EXPECT_EQ(CurrentWindow(), window);
        return Windows().GetView<game::UIViewBase>(window);
    }
    void WaitUntilReady() {
        Wait(0.2);
        EXPECT_TRUE(Until([] { return Windows().currentUI() && !Windows().IsFreezeUI(); }, 5));
    }
    template <class T>
    static engine::Ref<T> FindElement(const std::string& path) { // of the current window
        for (const auto& element : Windows().currentUI()->viewBase()->object->template AllBelow<T>(true))
            if (element->object->Path().ends_with(path)) return element;
        ADD_FAILURE() << "there is no " << path;
        return nullptr;
    }
    static bool IsShown(const std::string& path) {
        return FindElement<engine::RectTransform>(path)->object->ActiveInScene();
    }
    static void Press(const std::string& button) { FindElement<engine::Button>(button)->Click(); }
};
