// Updates of the content: whatever goes wrong, the old content stays complete.
#include <gtest/gtest.h>

#include "engine/services/Preferences.h"
#include "game/resources/HConstant.h"
#include "game/resources/HUtils.h"
#include "game/spare/resources/GameLauncher.h"
#include "game/spare/resources/HFunctions.h"
#include "game/spare/resources/ThreadManager.h"
#include "tests/resources/FileServer.h"

using namespace game;

namespace {

struct HotUpdateTest : testing::Test, FileServer {
    const std::string contentFolder = HUtils::DataPathWithPlatform();

    HotUpdateTest() {
        Application::SetPackagedFolder(dataFolder + "/packaged");
        PutFile(contentFolder + "levels/one", "old one");
        PutFile(contentFolder + "kept", "by other means");
        PutFile(servedFolder + "/Main", "1.2.7\n");
        PutFile(servedFolder + "/levels/one", "new one");
        PutFile(servedFolder + "/levels/two.json", std::string(100'000, '2'));
        PutFile(servedFolder + "/levels/the elk's (élan).json", "elk");
        HUtils::SetLocalGameVersion("1.2.3");
    }
    // Returns the error, or "" if the update succeeded.
    std::string LaunchGame() {
        GameLauncher launcher;
        std::string error;
        launcher.OnUpdateFaild.Add([&](const std::string& message) { error = message; });
        launcher.OnUpdating.Add([&](float fraction) { progress = fraction; });
        AsyncLoadProcess process = launcher.Init();
        EXPECT_TRUE(Until([&] { return process.IsDone(); })) << "the start must go on, even after an error";
        return error;
    }
    std::string LocalContent(const std::string& file) const {
        return ReadFile(contentFolder + file).value_or("");
    }
    float progress = 0;
};

TEST_F(HotUpdateTest, TakesTheNewContentAndNotesItsVersion) {
    port.fileFaults["levels/two.json"] = {.breaksAt = 60'000, .times = 1};
    EXPECT_NE(LaunchGame(), "");
    EXPECT_EQ(LocalContent("levels/one"), "old one") << "one new file alone must not be installed";
    EXPECT_EQ(HUtils::GetLocalGameVersion(), "1.2.3");
    EXPECT_EQ(LaunchGame(), "");
    EXPECT_EQ(LocalContent("levels/one"), "new one");
    EXPECT_EQ(LocalContent("levels/two.json").size(), 100'000);
    EXPECT_EQ(LocalContent("levels/the elk's (élan).json"), "elk");
    EXPECT_EQ(LocalContent("kept"), "by other means");
    EXPECT_EQ(HUtils::GetLocalGameVersion(), "1.2.7\n");
    EXPECT_EQ(progress, 1);
}

TEST_F(HotUpdateTest, AFaultyUpdateLeavesTheOldContent) {
    struct Case {
        const char* name;
        std::string fileList; // on the server
    };
    const std::string validHash = FileDigest("MD5", servedFolder + "/levels/one");
    for (const Case& each :
         {Case{"out of the folder", "levels/one|" + validHash + "\n../../one|" + validHash},
          Case{"an absolute name", "/tmp/one|" + validHash}, Case{"no list", "<html>Not today</html>"},
          Case{"no MD5", "levels/one"}, Case{"another file", "levels/one|" + std::string(32, '0')},
          Case{"a file that isn't there", "levels/three|" + validHash}}) {
        SCOPED_TRACE(each.name);
        PutFile(servedFolder + "/hotFiles.txt", each.fileList);
        EXPECT_NE(LaunchGame(), "");
        EXPECT_EQ(LocalContent("levels/one"), "old one");
        EXPECT_EQ(HUtils::GetLocalGameVersion(), "1.2.3");
    }
}

TEST_F(HotUpdateTest, AnUpdateMayOnlyChangeTheThirdVersionNumber) {
    for (const auto& [serverVersion, localVersion, isBig] : {std::tuple("1.3.0", "1.2.9", true),
                                                             {"1.2.9", "1.2.0", false},
                                                             {"2.0", "1.0", true},
                                                             {"1.2", "1.2.4", false},
                                                             {"1", "1", true},
                                                             {"", "1.2.3", true},
                                                             {"1.02.1", "1.2.1", true}})
        EXPECT_EQ(HUtils::IsVersionChangeBig(serverVersion, localVersion), isBig)
            << serverVersion << " " << localVersion;
    PutFile(servedFolder + "/Main", "1.3.0");
    EXPECT_EQ(LaunchGame(), "");
    EXPECT_EQ(LocalContent("levels/one"), "old one");
    Preferences().Delete(HConstant::Game_Version);
    EXPECT_EQ(LaunchGame(), "");
    EXPECT_EQ(HUtils::GetLocalGameVersion(), "0.0.1") << "the first run doesn't ask the server";
}

TEST_F(HotUpdateTest, InstalledContentReplacesAllFilesOrNone) {
    auto extractResources = [&] {
        AsyncLoadProcess process = HFunctions::Instance().CheckExtractResource();
        EXPECT_TRUE(Until([&] { return process.IsDone(); }));
    };
    PutFile(dataFolder + "/packaged/2.2.5", "2.2.5");
    PutFile(dataFolder + "/packaged/levels/one", "first one");
    PutFile(dataFolder + "/packaged/files.txt", "levels/one|1\n\nlevels/two|2\n");
    extractResources();
    EXPECT_EQ(LocalContent("levels/one"), "old one") << "the second file is missing";
    PutFile(dataFolder + "/packaged/levels/two", "first two");
    extractResources();
    EXPECT_EQ(LocalContent("levels/one") + LocalContent("levels/two"), "first onefirst two");
    EXPECT_EQ(LocalContent("kept"), "");
    EXPECT_EQ(HUtils::GetCurrentGameVersion(), "2.2.5");
}

TEST_F(HotUpdateTest, OrdersRunInABackgroundThread) {
    ThreadManager& worker = ThreadManager::Instance();
    std::vector<std::string> reports;
    auto recordReport = [&](const NotiData& report) {
        reports.push_back(report.evName);
        if (const auto* text = std::any_cast<std::string>(&report.evParam)) reports.back() += " " + *text;
    };
    worker.Start();
    worker.AddEvent({"Unknown", {}}, recordReport);
    worker.AddEvent({NotiConst::UPDATE_EXTRACT, {"a"}}, recordReport);
    worker.AddEvent({NotiConst::UPDATE_DOWNLOAD, {port.Address() + "/files/levels/one", dataFolder + "/one"}},
                    recordReport);
    const std::string lastReport = "UpdateDownload " + dataFolder + "/one";
    EXPECT_TRUE(Until([&] { return !reports.empty() && reports.back() == lastReport; }));
    EXPECT_EQ(reports.front(), "UpdateDownload");
    EXPECT_TRUE(reports[1].starts_with("UpdateProgress 100 %     ")) << reports[1];
    worker.Stop();
}

} // namespace
