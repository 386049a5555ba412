// The real start, on a fresh player's device.
#include "game/core/StartUp.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/core/GamePlay.h"
#include "game/core/ProgressTipTools.h"
#include "game/core/StartLoading.h"
#include "game/data/player/HuntingTables.h"
#include "game/ui/UICommpont.h"
#include "game/ui/UIController.h"
#include "tests/core/FreshDevice.h"

using namespace game;

namespace {

class PlainWindow : public UIViewBase {
  public:
    void OnPhysicalBack() override {}
    REFLECT(PlainWindow, UIViewBase)
};
REGISTER_COMPONENT(PlainWindow)

struct StartUpTest : testing::Test {
    FreshDevice device;

    StartUpTest() {
        device.Pack("UI/UIConfigData.json", "data", R"({"type": "UIConfigData", "configData": [
            {"winName": "HunterMainUI"}, {"winName": "HunterGuideStart"}]})");
        for (std::string window : {"HunterMainUI", "HunterGuideStart"})
            device.Pack("UI/" + window + ".json", "template",
                        R"({"rect": {}, "components": [{"type": "PlainWindow"}]})");
        Settings::Set("log", "all");
        Settings::Set("network", "none");
    }

    // A run of the game up to its first window. False when it doesn't get there.
    bool Start() {
        device.Begin();
        if (!StartGame()) return false;
        for (int frame = 0; frame < 600; ++frame) {
            device.runtime->Step();
            if (GamePlay::Instance()->AllInitComplete) return true;
        }
        return false;
    }
    std::string Window() {
        device.runtime->Run(1); // it comes in
        UIModel* window = UIController::Instance().currentUI();
        return window ? ToText(window->winName()) : "none";
    }
};

TEST_F(StartUpTest, ManagersComeUpInOrderAndTheGuideDecidesAboutTheFirstWindow) {
    LogCapture log;
    ASSERT_TRUE(Start()) << log.Text();
    size_t at = 0;
    for (const char* step :
         {"Signin.init", "CoroutineMgr.Init", "ResMgr.Init", "DataMgr.Init", "PlayerSetting.Init",
          "AudioManager.Init", "TimerMgr.Init", "LanguageController.Init", "Player.Init",
          "CultivateSystem.Init", "ChapterController.Init", "UIController.Init", "PurchaseSystem.Init",
          "BattleController.Init", "SceneController.Init", "CameraController.Init", "NetTimeService.Init",
          "OnInitComplete.Init"}) {
        at = log.Text().find(std::string("ProgressTip ") + step, at);
        ASSERT_NE(at, std::string::npos) << step << " is missing or out of order";
    }
    EXPECT_EQ(Window(), "HunterGuideStart");
    EXPECT_FALSE(UICommpont::Instance()->StartLoading_);

    Table<HunterPlayerData>().Update(nullptr, "Guide", 1);
    ASSERT_TRUE(Start());
    EXPECT_EQ(Window(), "HunterMainUI");
    ASSERT_TRUE(UICommpont::Instance()->StartLoading_); // the main screen takes it away
    EXPECT_EQ(StartLoading::Instance()->textSli->text, "100%");
}

} // namespace
