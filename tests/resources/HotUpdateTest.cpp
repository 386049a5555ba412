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
    const std::string content = HUtils::DataPathWithPlatform();

    HotUpdateTest() {
        Application::SetPackagedFolder(data + "/packaged");
        Put(content + "levels/one", "old one");
        Put(content + "kept", "by other means");
        Put(folder + "/Main", "1.2.7\n");
        Put(folder + "/levels/one", "new one");
        Put(folder + "/levels/two.json", std::string(100'000, '2'));
        Put(folder + "/levels/the elk's (élan).json", "elk");
        HUtils::SetLocalGameVersion("1.2.3");
    }
    // Returns the error, or "" if the update succeeded.
    std::string Launch() {
        GameLauncher launcher;
        std::string fault;
        launcher.OnUpdateFaild.Add([&](const std::string& what) { fault = what; });
        launcher.OnUpdating.Add([&](float part) { progress = part; });
        AsyncLoadProcess step = launcher.Init();
        EXPECT_TRUE(Until([&] { return step.IsDone(); })) << "the start must go on, even after an error";
        return fault;
    }
    std::string Here(const std::string& file) const { return ReadFile(content + file).value_or(""); }
    float progress = 0;
};

TEST_F(HotUpdateTest, TakesTheNewContentAndNotesItsVersion) {
    port.fileFaults["levels/two.json"] = {.breaksAt = 60'000, .times = 1};
    EXPECT_NE(Launch(), "");
    EXPECT_EQ(Here("levels/one"), "old one") << "one new file alone must not be installed";
    EXPECT_EQ(HUtils::GetLocalGameVersion(), "1.2.3");
    EXPECT_EQ(Launch(), "");
    EXPECT_EQ(Here("levels/one"), "new one");
    EXPECT_EQ(Here("levels/two.json").size(), 100'000);
    EXPECT_EQ(Here("levels/the elk's (élan).json"), "elk");
    EXPECT_EQ(Here("kept"), "by other means");
    EXPECT_EQ(HUtils::GetLocalGameVersion(), "1.2.7\n");
    EXPECT_EQ(progress, 1);
}

TEST_F(HotUpdateTest, AFaultyUpdateLeavesTheOldContent) {
    struct Case {
        const char* name;
        std::string list; // the server's list of files
    };
    const std::string right = FileDigest("MD5", folder + "/levels/one");
    for (const Case& each :
         {Case{"out of the folder", "levels/one|" + right + "\n../../one|" + right},
          Case{"an absolute name", "/tmp/one|" + right}, Case{"no list", "<html>Not today</html>"},
          Case{"no MD5", "levels/one"}, Case{"another file", "levels/one|" + std::string(32, '0')},
          Case{"a file that isn't there", "levels/three|" + right}}) {
        SCOPED_TRACE(each.name);
        Put(folder + "/hotFiles.txt", each.list);
        EXPECT_NE(Launch(), "");
        EXPECT_EQ(Here("levels/one"), "old one");
        EXPECT_EQ(HUtils::GetLocalGameVersion(), "1.2.3");
    }
}

TEST_F(HotUpdateTest, AnUpdateMayOnlyChangeTheThirdVersionNumber) {
    for (const auto& [server, local, isBig] : {std::tuple("1.3.0", "1.2.9", true),
                                               {"1.2.9", "1.2.0", false},
                                               {"2.0", "1.0", true},
                                               {"1.2", "1.2.4", false},
                                               {"1", "1", true},
                                               {"", "1.2.3", true},
                                               {"1.02.1", "1.2.1", true}})
        EXPECT_EQ(HUtils::IsVersionChangeBig(server, local), isBig) << server << " " << local;
    Put(folder + "/Main", "1.3.0");
    EXPECT_EQ(Launch(), "");
    EXPECT_EQ(Here("levels/one"), "old one");
    Preferences().Delete(HConstant::Game_Version);
    EXPECT_EQ(Launch(), "");
    EXPECT_EQ(HUtils::GetLocalGameVersion(), "0.0.1") << "the first run doesn't ask the server";
}

TEST_F(HotUpdateTest, InstalledContentReplacesAllFilesOrNone) {
    auto extract = [&] {
        AsyncLoadProcess step = HFunctions::Instance().CheckExtractResource();
        EXPECT_TRUE(Until([&] { return step.IsDone(); }));
    };
    Put(data + "/packaged/2.2.5", "2.2.5");
    Put(data + "/packaged/levels/one", "first one");
    Put(data + "/packaged/files.txt", "levels/one|1\n\nlevels/two|2\n");
    extract();
    EXPECT_EQ(Here("levels/one"), "old one") << "the second file is missing";
    Put(data + "/packaged/levels/two", "first two");
    extract();
    EXPECT_EQ(Here("levels/one") + Here("levels/two"), "first onefirst two");
    EXPECT_EQ(Here("kept"), "");
    EXPECT_EQ(HUtils::GetCurrentGameVersion(), "2.2.5");
}

TEST_F(HotUpdateTest, OrdersRunInABackgroundThread) {
    ThreadManager& worker = ThreadManager::Instance();
    std::vector<std::string> reports;
    auto hear = [&](const NotiData& report) {
        reports.push_back(report.evName);
        if (const auto* text = std::any_cast<std::string>(&report.evParam)) reports.back() += " " + *text;
    };
    worker.Start();
    worker.AddEvent({"Unknown", {}}, hear);
    worker.AddEvent({NotiConst::UPDATE_EXTRACT, {"a"}}, hear);
    worker.AddEvent({NotiConst::UPDATE_DOWNLOAD, {port.Address() + "/files/levels/one", data + "/one"}},
                    hear);
    const std::string last = "UpdateDownload " + data + "/one";
    EXPECT_TRUE(Until([&] { return !reports.empty() && reports.back() == last; }));
    EXPECT_EQ(reports.front(), "UpdateDownload");
    EXPECT_TRUE(reports[1].starts_with("UpdateProgress 100 %     ")) << reports[1];
    worker.Stop();
}

} // namespace
