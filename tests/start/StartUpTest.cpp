// Tests the real start on a new player's device.
#include "game/start/StartUp.h"

#include <httplib.h>

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/core/Device.h"
#include "game/core/GamePlay.h"
#include "game/core/ProgressTipTools.h"
#include "game/core/WinName.h"
#include "game/data/player/HuntingTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/player/Player.h"
#include "game/start/StartLoading.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"
#include "game/world/SceneController.h"
#include "tests/data/FullDisk.h"
#include "tests/start/FreshDevice.h"

using namespace game;

namespace {

class PlainWindow : public UIViewBase {
  public:
    int backPresses = 0;
    void OnPhysicalBack() override { ++backPresses; }
    REFLECT(PlainWindow, UIViewBase)
};
REGISTER_COMPONENT(PlainWindow)

TEST(DeviceQuality, FollowsTheMemoryOfBothKinds) {
    const struct {
        int memory, graphics;
        Quality quality;
    } kCases[] = {{2048, 8192, Quality::Low}, {8192, 1024, Quality::Low},  {3072, 4096, Quality::Medium},
                  {6144, 2048, Quality::Low}, {6144, 3072, Quality::High}, {6144, 4096, Quality::VeryHigh}};
    for (auto [memory, graphics, quality] : kCases)
        EXPECT_EQ(Device::CheckAndroidPerformance(memory, graphics), quality) << memory << " " << graphics;
}

TEST(DeviceQuality, ObjectsAreShownAtTheirQualityLevels) {
    Runtime runtime;
    Preferences().SetInt("Quality", 1); // the player's choice has priority over the device's memory
    Device::InitFPSAndQuality();
    EXPECT_EQ(Device::quality(), Quality::Medium);
    Ref<SceneObject> reeds = Create("reeds");
    reeds->Add<QualityObj>()->qualities = {Quality::High, Quality::VeryHigh};
    runtime.Step();
    for (auto [level, isShown] :
         {std::pair(Quality::Medium, false), {Quality::High, true}, {Quality::Low, false}}) {
        Device::SetQuality(level);
        EXPECT_EQ(reeds->ActiveSelf(), isShown) << ToText(level);
    }
}

TEST(LoadingBar, RunsAfterTheProgressFivePointsAFrame) {
    Runtime runtime;
    auto bar = Create("bar")->Add<StartLoading>();
    bar->textSli = Create("text")->Add<Text>();
    bar->slider = Create("slider")->Add<Slider>();
    runtime.Step();
    std::string shownTexts;
    for (float percent : {10.0f, 25.0f}) {
        bar->ShowProgress(percent);
        for (int frame = 0; frame < 4; ++frame) {
            shownTexts += bar->textSli->text + " ";
            runtime.Step();
        }
    }
    EXPECT_EQ(shownTexts, "5% 10% 10% 10% 15% 20% 25% 25% ");
}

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

    // Runs the game until the start is complete. Returns false if that takes more than `frames`.
    bool Start(int frames = 600) {
        device.Begin();
        if (!StartGame()) return false;
        for (int frame = 0; frame < frames; ++frame) {
            device.runtime->Step();
            if (GamePlay::Instance()->AllInitComplete) return true;
        }
        return false;
    }
    std::string CurrentWindow() {
        device.runtime->Run(1); // the window opens
        UIModel* window = UIController::Instance().currentUI();
        return window ? ToText(window->winName()) : "none";
    }
};

TEST_F(StartUpTest, ManagersStartInOrderAndTheTutorialDecidesTheFirstWindow) {
    LogCapture log;
    ASSERT_TRUE(Start()) << log.Text();
    size_t position = 0;
    for (const char* step :
         {"Signin.init", "CoroutineMgr.Init", "ResMgr.Init", "DataMgr.Init", "PlayerSetting.Init",
          "AudioManager.Init", "TimerMgr.Init", "LanguageController.Init", "Player.Init",
          "CultivateSystem.Init", "ChapterController.Init", "UIController.Init", "PurchaseSystem.Init",
          "BattleController.Init", "SceneController.Init", "CameraController.Init", "NetTimeService.Init",
          "OnInitComplete.Init"}) {
        position = log.Text().find(std::string("ProgressTip ") + step, position);
        ASSERT_NE(position, std::string::npos) << step << " is missing or out of order";
    }
    EXPECT_EQ(CurrentWindow(), "HunterGuideStart");
    EXPECT_FALSE(UICommpont::Instance()->StartLoading_);

    Table<HunterPlayerData>().Update(nullptr, "Guide", 1);
    ASSERT_TRUE(Start());
    EXPECT_EQ(CurrentWindow(), "HunterMainUI");
    ASSERT_TRUE(UICommpont::Instance()->StartLoading_); // the real main screen would remove it
    EXPECT_EQ(StartLoading::Instance()->textSli->text, "100%");
}

TEST_F(StartUpTest, NeitherAMissingNetworkNorADamagedLanguageDelaysTheStart) {
    httplib::Server silentServer; // accepts connections, but never answers
    int port = silentServer.bind_to_any_port("localhost");
    Settings::Set("network", "local");
    Settings::Set("time.address", "http://localhost:" + std::to_string(port));
    constexpr int kMaxFrames = 60'000; // refused connections take real time, frames in a test don't
    EXPECT_TRUE(Start(kMaxFrames));
    device.runtime->Run(1);
    EXPECT_EQ(CurrentWindow(), "HunterGuideStart");

    device.hasDamagedLanguages = true;
    LogCapture log;
    EXPECT_TRUE(Start(kMaxFrames));
    EXPECT_EQ(CurrentWindow(), "HunterGuideStart");
    EXPECT_TRUE(log.Has("the texts of the language \"English\" can't be read"));
}

TEST_F(StartUpTest, SessionsAndMembersPortraitsExpire) {
    ASSERT_TRUE(Start());
    Table<PlayerData>().Update(nullptr, "HeadImage", "touxiang_008");
    ProtectedPreferences().SetText("PlayerServerToken", "secret");
    LogCapture log;
    for (int secondsLeft : {100, -100}) {
        Preferences().SetText("PlayerServerEndTime", std::to_string(int64_t(Time::UnixNow()) + secondsLeft));
        ASSERT_TRUE(Start());
        EXPECT_EQ(GamePlay::Instance()->CheckToken(), secondsLeft > 0);
    }
    EXPECT_FALSE(log.Has("secret"));
    EXPECT_EQ(Player::player->HeadImage, "touxiang_001");
}

TEST_F(StartUpTest, TheAdExperimentFollowsTheLastEntryThatFitsThePlayer) {
    ASSERT_TRUE(Start());
    GamePlay& gamePlay = *GamePlay::Instance();
    EXPECT_EQ(gamePlay.addNumPercent, 1);
    gamePlay.tagName = "Tag5";
    gamePlay.tag_params =
        R"({"a": [{"k1": [0, 9], "k2": [0, 1], "v1": 2, "v2": 3}, {"k1": [0, 9], "k2": [0, 1],
        "v1": 4, "v2": 5}, {"k1": [0, 9], "k2": [1, 9], "v1": 6, "v2": 7}]})";
    gamePlay.InitAdsTag();
    EXPECT_EQ(gamePlay.addNumPercent, 4);
    EXPECT_EQ(gamePlay.addRewardPercent, 5);
    LogCapture log;
    gamePlay.tag_params = R"({"a": [{"k1": 5}]})";
    gamePlay.InitAdsTag();
    EXPECT_EQ(gamePlay.addNumPercent, 4);
    EXPECT_EQ(log.Errors(), 1);
}

TEST_F(StartUpTest, AStepThatHangsIsNamedAfterAMinute) {
    std::filesystem::remove(device.folder + "/packaged/Config_lock202.db");
    EXPECT_FALSE(Start());
    Ref<SceneObject> screen = UICommpont::Instance()->StartLoading_;
    auto textOf = [&](const char* name) { return screen->Child(name)->Get<Text>()->text; };
    device.runtime->Run(45);
    EXPECT_EQ(textOf("ErrorText"), "");
    device.runtime->Run(10);
    EXPECT_EQ(textOf("ErrorText"), "ErrorTip  :DataMgr.Init");
    EXPECT_NE(textOf("ErrorLogText").find("Config_lock202.db"), std::string::npos) << textOf("ErrorLogText");
    ProgressTipTools& progress = ProgressTipTools::Instance();
    const int stepIndex = progress.index();
    progress.AddProgress("the next one");
    EXPECT_EQ(textOf("ErrorText"), "");
    EXPECT_EQ(progress.index(), stepIndex + 1);
    progress.EndProgress();
    progress.AddProgress("a late one");
    EXPECT_EQ(progress.index(), 0);
}

TEST_F(StartUpTest, AStepThatFailsIsNamedAndNothingFollowsIt) {
    device.Begin();
    ASSERT_TRUE(StartGame());
    GamePlay::Instance()->OnAllInitComplete.Add([] { throw std::runtime_error("no bait"); });
    LogCapture log;
    device.runtime->Run(5);
    EXPECT_TRUE(log.Has("the start-up step GambleSystem.Init: no bait")) << log.Text();
    EXPECT_FALSE(GamePlay::Instance()->AllInitComplete);
    EXPECT_EQ(CurrentWindow(), "none");
}

Routine AwaitBothSteps(AsyncLoadProcess firstStep, AsyncLoadProcess secondStep, int& completedSteps) {
    co_await firstStep;
    ++completedSteps;
    co_await secondStep;
    ++completedSteps;
}

TEST(StartUpSteps, AStepThatCompletesTwiceDoesntCompleteAnother) {
    Runtime runtime;
    AsyncLoadProcess firstStep, secondStep;
    int completedSteps = 0;
    Routines::Current().StartFree(AwaitBothSteps(firstStep, secondStep, completedSteps));
    for (int i = 0; i < 2; ++i) {
        firstStep.SetComplete();
        runtime.Run(0.1);
        EXPECT_EQ(completedSteps, 1);
    }
    secondStep.SetComplete();
    runtime.Run(0.1);
    EXPECT_EQ(completedSteps, 2);
}

TEST_F(StartUpTest, TheBackKeyGoesToTheWindowUnlessWindowsAreFrozen) {
    ASSERT_TRUE(Start());
    ASSERT_EQ(CurrentWindow(), "HunterGuideStart");
    UIController& windows = UIController::Instance();
    int& backPresses = windows.GetView<PlainWindow>(WinName::HunterGuideStart)->backPresses;
    auto pressBack = [&](bool isOPressed) {
        if (isOPressed) Input::Press("o");
        Input::Press("back");
        device.runtime->Run(0.1);
        return std::exchange(backPresses, 0);
    };
    EXPECT_EQ(pressBack(false), 1);
    EXPECT_EQ(pressBack(true), 0);
    windows.FreezeUI(std::string("test"));
    EXPECT_EQ(pressBack(false), 0);
    windows.UnFreezeUI(std::string("test"));
    GamePlay::Instance()->OnAndroidKeyCodeDown("ESCAPE");
    GamePlay::Instance()->OnAndroidKeyCodeDown("E");
    EXPECT_EQ(backPresses, 1);
}

TEST_F(StartUpTest, PendingChangesAreSavedOnceThereIsRoom) {
    ASSERT_TRUE(Start());
    {
        const FullDisk fullDisk;
        Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    }
    device.runtime->Run(6);
    EXPECT_NE(DataMgr::PlayerSql2JsonTask("17")().find("Ida"), std::string::npos);
}

TEST_F(StartUpTest, MusicContinuesWhereItWasPaused) {
    ASSERT_TRUE(Start());
    GamePlay& gamePlay = *GamePlay::Instance();
    gamePlay.PauseBGM(); // must do nothing: there is no music yet
    Ref<SoundSource> music = Create("music")->Add<SoundSource>();
    music->clip = SoundClip::Silence("menu", 60);
    gamePlay.audioPlayer = music;
    gamePlay.StartBGM();
    device.runtime->Run(3.1);
    EXPECT_EQ(music->volume, 1);
    gamePlay.PauseBGM();
    device.runtime->Run(2.1);
    EXPECT_FALSE(music->IsPlaying());
    EXPECT_EQ(music->volume, 0);
    for (int i = 0; i < 2; ++i) { // the second time, it is already playing
        gamePlay.StartBGM();
        EXPECT_TRUE(music->IsPlaying());
        EXPECT_GT(music->Seconds(), 5);
        device.runtime->Run(1);
    }
}

TEST_F(StartUpTest, ExitUnloadsTheGroundAndStopsTheFrameEvents) {
    device.Pack("Scene/Hunt/Hunt.json", "template", R"({"children": [{"name": "Valley"}]})");
    ASSERT_TRUE(Start());
    SceneController::Instance().Get(SceneName::Hunt).Load(nullptr);
    for (int i = 0; i < 600 && !SceneController::Instance().CurrentScene; ++i) device.runtime->Step();
    ASSERT_TRUE(Find("Valley"));

    Ref<GamePlay> gamePlay = GamePlay::Instance();
    LogCapture log;
    int frames = 0;
    gamePlay->OnGameUpdate.Add([&] { ++frames; });
    gamePlay->ExitGame();
    gamePlay->ExitGame(); // the player taps twice
    for (int i = 0; i < 600 && !device.runtime->Quitting(); ++i) device.runtime->Step();
    EXPECT_TRUE(device.runtime->Quitting());
    EXPECT_FALSE(Find("Valley"));
    EXPECT_LE(frames, 2);
    EXPECT_EQ(log.Errors(), 0) << log.Text(); // nothing was written to the closed file
}

} // namespace
