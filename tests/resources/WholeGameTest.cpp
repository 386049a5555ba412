// The real game downloads what is missing, then plays.
#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/base/Files.h"
#include "engine/program/Script.h"
#include "engine/services/Settings.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/WinName.h"
#include "game/resources/HUtils.h"
#include "game/ui/windows/UIController.h"
#include "game/world/ChapterController.h"
#include "game/world/HunterServer.h"
#include "tools/src/shared/HoldBack.h"
#include "tools/src/shared/MainScreen.h"
#include "tools/src/shared/RealGame.h"
#include "tools/src/shared/proving/Steps.h"

using namespace game;

namespace {

void ServeUpdatesFrom(const std::string& folder) {
    Settings::Set("assets.mode", "host");
    Settings::Set("updates.folder", folder);
}

TEST(WholeGame, DownloadsItsMissingHuntsAndPlaysOne) {
    const TemporaryFolder slimPackage;
    pack::HoldBack("build/package", {"Hunt"}, slimPackage.path);
    ServeUpdatesFrom("build/package");
    RealGame game({.desk = true, .package = slimPackage.path});
    ToMainScreen();
    ASSERT_TRUE(game.Until(RealGame::IsAtRest));
    UIController& windows = UIController::Instance();
    auto isOpen = [&] {
        return windows.currentUI() && windows.currentUI()->winName() == WinName::HunterDownloadUI;
    };
    ASSERT_TRUE(HunterServer::Instance().EnterHunter()) << "some assets must be missing";
    ASSERT_TRUE(game.Until(isOpen));
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (isOpen() && std::chrono::steady_clock::now() < deadline) {
        game.program.runtime.Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_FALSE(isOpen()) << "it must close when the download is complete";
    EXPECT_TRUE(game.Until([&] {
        return windows.currentUI() && windows.currentUI()->winName() == WinName::HunterMainUI;
    })) << "the player is left without a window";
    EXPECT_FALSE(HunterServer::Instance().EnterHunter());
    windows.OpenWin(WinName::HunterDownloadUI); // the download has ended while the window was opening
    game.program.runtime.Run(3);
    EXPECT_FALSE(isOpen()) << "nothing would close it any more";
    Mission& mission = *ChapterController::Instance().FindMission(10001);
    ASSERT_TRUE(Hunt().CanEnterBattle(mission));
    Hunt().EnterBattle(mission);
    EXPECT_TRUE(game.Until([] { return UIController::Instance().Station() == GameStation::Battle; }));
}

TEST(WholeGame, DownloadsTheProvingContentAndStartsItsMission) {
    ServeUpdatesFrom("build/proving");
    const TemporaryFolder playerFolder;
    {
        RealGame game({.folder = playerFolder.path, .desk = true});
        game.Play("fetch Proving");
        EXPECT_EQ(Assets::DownloadByTags({"Proving"})->FileCount(), 0);
    }
    RealGame game({.folder = playerFolder.path, .desk = true}); // reads the downloaded tables
    ASSERT_TRUE(ChapterController::Instance().FindMission(proving::kProvingMissionID));
    game.Play("duel");
    EXPECT_TRUE(game.Until([] { return UIController::Instance().Station() == GameStation::Battle; }));
}

TEST(WholeGame, DownloadingAnUnknownTagIsAnError) {
    const TemporaryFolder updatesFolder;
    ServeUpdatesFrom(updatesFolder.path);
    RealGame game({.desk = true, .proving = true});
    EXPECT_THROW(game.Play("fetch Proving"), ScriptError);
    EXPECT_THROW(game.Play("update"), ScriptError);
    WriteFile(updatesFolder.path + "/Main", "0.0.2");
    WriteFile(updatesFolder.path + "/one", "new");
    EXPECT_NO_THROW(game.Play("update"));
    EXPECT_EQ(ReadFile(HUtils::DataPathWithPlatform() + "one"), "new");
    EXPECT_THROW(game.Play("update"), ScriptError) << "the update is already installed";
}

} // namespace
