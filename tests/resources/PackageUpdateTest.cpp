// Updates of the asset package: at any time, it is either the old or the new one, never a mixture.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/resources/ResMgr.h"
#include "game/resources/updates/ResHotUpdate.h"
#include "tests/resources/FileServer.h"

using namespace game;

namespace {

struct PackageUpdateTest : testing::Test, FileServer {
    const std::string installed = data + "/installed";

    PackageUpdateTest() {
        Application::SetPackagedFolder(installed);
        Settings::Set("assets.mode", "host");
        Pack(installed, {{"hills.txt", "old hills"}, {"deer.txt", "old deer"}, {"oak.txt", "oak"}},
             {"General"});
        Pack(folder,
             {{"hills.txt", "new hills"}, {"deer.txt", "new deer"}, {"oak.txt", "oak"}, {"elk.txt", "elk"}},
             {"General"});
        const std::string list = R"(["deer.txt", "hills.txt", "oak.txt"])";
        Put(installed + "/builtin/InternalManifest.json", list);
        Manifest builtIn;
        builtIn.files.push_back({"InternalManifest.json", "text", "InternalManifest.json"});
        Put(installed + "/builtin/manifest.json", ToJsonText(builtIn));
    }
    // Loads the asset package as at a start of the game. A low number of `frames` cuts this off.
    void Start(int frames = 20'000) {
        Restart();
        Assets::OpenAll(installed);
        AsyncProcess step = AssetKit::ResMgr::Instance().Init({});
        const bool isDone = Until([&] { return step.IsDone(); }, frames);
        EXPECT_TRUE(isDone || frames < 20'000);
    }
    static std::string Text(const std::string& name) {
        const auto text = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>(name);
        return text ? text->text : "none";
    }
};

TEST_F(PackageUpdateTest, TheNewPackageIsInstalledCompletelyAndStays) {
    Start();
    EXPECT_EQ(Text("hills") + ", " + Text("deer") + ", " + Text("oak"), "new hills, new deer, oak");
    EXPECT_EQ(Text("elk"), "none") << "it hasn't been requested yet";
    auto more = AssetKit::ResMgr::Instance().DownloaderByTags({"General"});
    more->Begin();
    EXPECT_TRUE(Until([&] { return more->State() == AssetDownload::Status::Succeeded; }));
    EXPECT_EQ(Text("elk"), "elk");
    // The second update has no tags, with which its new file could be requested later.
    Pack(folder, {{"hills.txt", "later hills"}, {"elk.txt", "elk"}, {"fox.txt", "fox"}});
    Start();
    Settings::Set("network", "none");
    Start();
    EXPECT_EQ(Text("hills") + ", " + Text("elk") + ", " + Text("fox"), "later hills, elk, fox");
    Pack(installed, {{"hills.txt", "newest hills"}, {"deer.txt", "newest deer"}});
    Start();
    EXPECT_EQ(Text("hills"), "newest hills") << "an old update must not replace a newer installation";
}

TEST_F(PackageUpdateTest, AnInterruptedUpdateLeavesTheOldOrTheNewPackage) {
    port.fileFaults["deer.txt"] = {.seconds = 0.02f};
    bool wasOld = false, wasNew = false;
    for (int frames = 0; frames < 400 && !wasNew; frames += 3) {
        Settings::Set("network", "local");
        Start(frames);
        Settings::Set("network", "none");
        Start();
        const std::string now = Text("hills") + ", " + Text("deer");
        wasOld = wasOld || now == "old hills, old deer";
        wasNew = now == "new hills, new deer";
        ASSERT_TRUE(wasNew || now == "old hills, old deer") << now << " after " << frames << " frames";
    }
    EXPECT_TRUE(wasOld && wasNew);
}

TEST_F(PackageUpdateTest, ABadServerLeavesTheOldPackageAndTheGameStarts) {
    const std::string right = *ReadFile(folder + "/manifest.json");
    using Fault = desktop::LoopbackPort::Fault;
    struct Case {
        const char* name;
        std::string list;
        std::map<std::string, Fault> faults;
    };
    for (const Case& each :
         {Case{"no list", "<html>Not today</html>", {}}, Case{"half a list", right.substr(0, 300), {}},
          Case{"a damaged list", right, {{"manifest.json", {.damaged = true}}}},
          Case{"a damaged file", right, {{"deer.txt", {.damaged = true}}}},
          Case{"silence", right, {{"manifest.sha256", {.silent = true}}}}}) {
        SCOPED_TRACE(each.name);
        Put(folder + "/manifest.json", each.list);
        port.fileFaults = each.faults;
        Start();
        EXPECT_EQ(Text("hills") + ", " + Text("deer"), "old hills, old deer");
    }
}

TEST_F(PackageUpdateTest, AnUpdateWithWhichTheGameCantStartIsntInstalledAgain) {
    for (const char* hills : {"new hills", "old hills"}) {
        Start();
        EXPECT_EQ(Text("hills"), hills);
        ResHotUpdate::RejectLastUpdate();
    }
}

TEST_F(PackageUpdateTest, ASlowServerDelaysTheStartByAMinuteAtMost) {
    Settings::Set("web.patience", "1000");
    port.fileFaults["manifest.sha256"] = {.silent = true};
    Assets::OpenAll(installed);
    const AsyncProcess step = AssetKit::ResMgr::Instance().Init({});
    for (int second = 0; second <= 60; ++second) runtime->Step(1);
    EXPECT_TRUE(Until([&] { return step.IsDone(); }, 1000));
}

TEST_F(PackageUpdateTest, KnowsWhichFilesCameWithTheGame) {
    Start();
    const InternalQueryServices shipped;
    EXPECT_TRUE(shipped.QueryPackagedAssets("DefaultPackage", "oak.txt"));
    EXPECT_FALSE(shipped.QueryPackagedAssets("DefaultPackage", "elk.txt"));
    EXPECT_EQ(RemoteServices().GetRemoteMainURL("a"), port.Address() + "/files/Android/Assets/1.0/a");
    std::string told;
    const int listener = Log::Listen([&](const Log::Line& line) { told += line.text + "\n"; });
    auto asked = StartOnRoot(ResHotUpdate::UpdatePackageVersion());
    EXPECT_TRUE(Until([&] { return !asked.Running(); }));
    Log::Unlisten(listener);
    EXPECT_NE(told.find("Updated package Version : 1.0"), std::string::npos) << told;
}

} // namespace
