// Updates of the asset package: at any time, it is either the old or the new one, never a mixture.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/resources/ResMgr.h"
#include "game/resources/updates/ResHotUpdate.h"
#include "tests/resources/FileServer.h"

using namespace game;

namespace {

struct PackageUpdateTest : testing::Test, FileServer {
    const std::string installedFolder = dataFolder + "/installed";

    PackageUpdateTest() {
        Application::SetPackagedFolder(installedFolder);
        Settings::Set("assets.mode", "host");
        WritePackage(installedFolder,
                     {{"hills.txt", "old hills"}, {"deer.txt", "old deer"}, {"oak.txt", "oak"}}, {"General"});
        WritePackage(
            servedFolder,
            {{"hills.txt", "new hills"}, {"deer.txt", "new deer"}, {"oak.txt", "oak"}, {"elk.txt", "elk"}},
            {"General"});
        const std::string fileNames = R"(["deer.txt", "hills.txt", "oak.txt"])";
        PutFile(installedFolder + "/builtin/InternalManifest.json", fileNames);
        Manifest builtInManifest;
        builtInManifest.files.push_back({"InternalManifest.json", "text", "InternalManifest.json"});
        PutFile(installedFolder + "/builtin/manifest.json", ToJsonText(builtInManifest));
    }
    // Loads the asset package as at a start of the game. A low number of `frames` cuts this off.
    void Start(int frames = 20'000) {
        Restart();
        Assets::OpenAll(installedFolder);
        AsyncProcess process = AssetKit::ResMgr::Instance().Init({});
        const bool isDone = Until([&] { return process.IsDone(); }, frames);
        EXPECT_TRUE(isDone || frames < 20'000);
    }
    static std::string AssetText(const std::string& name) {
        const auto text = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>(name);
        return text ? text->text : "none";
    }
};

TEST_F(PackageUpdateTest, TheNewPackageIsInstalledCompletelyAndStays) {
    Start();
    EXPECT_EQ(AssetText("hills") + ", " + AssetText("deer") + ", " + AssetText("oak"),
              "new hills, new deer, oak");
    EXPECT_EQ(AssetText("elk"), "none") << "it hasn't been requested yet";
    auto download = AssetKit::ResMgr::Instance().DownloaderByTags({"General"});
    download->Begin();
    EXPECT_TRUE(Until([&] { return download->State() == AssetDownload::Status::Succeeded; }));
    EXPECT_EQ(AssetText("elk"), "elk");
    // The second update has no tags, with which its new file could be requested later.
    WritePackage(servedFolder, {{"hills.txt", "later hills"}, {"elk.txt", "elk"}, {"fox.txt", "fox"}});
    Start();
    Settings::Set("network", "none");
    Start();
    EXPECT_EQ(AssetText("hills") + ", " + AssetText("elk") + ", " + AssetText("fox"),
              "later hills, elk, fox");
    WritePackage(installedFolder, {{"hills.txt", "newest hills"}, {"deer.txt", "newest deer"}});
    Start();
    EXPECT_EQ(AssetText("hills"), "newest hills") << "an old update must not replace a newer installation";
}

TEST_F(PackageUpdateTest, AnInterruptedUpdateLeavesTheOldOrTheNewPackage) {
    port.fileFaults["deer.txt"] = {.seconds = 0.02f};
    bool wasOld = false, wasNew = false;
    for (int frames = 0; frames < 400 && !wasNew; frames += 3) {
        Settings::Set("network", "local");
        Start(frames);
        Settings::Set("network", "none");
        Start();
        const std::string currentTexts = AssetText("hills") + ", " + AssetText("deer");
        wasOld = wasOld || currentTexts == "old hills, old deer";
        wasNew = currentTexts == "new hills, new deer";
        ASSERT_TRUE(wasNew || currentTexts == "old hills, old deer")
            << currentTexts << " after " << frames << " frames";
    }
    EXPECT_TRUE(wasOld && wasNew);
}

TEST_F(PackageUpdateTest, ABadServerLeavesTheOldPackageAndTheGameStarts) {
    const std::string validList = *ReadFile(servedFolder + "/manifest.json");
    using Fault = desktop::LoopbackPort::Fault;
    struct Case {
        const char* name;
        std::string fileList;
        std::map<std::string, Fault> faults;
    };
    for (const Case& each :
         {Case{"no list", "<html>Not today</html>", {}}, Case{"half a list", validList.substr(0, 300), {}},
          Case{"a damaged list", validList, {{"manifest.json", {.damaged = true}}}},
          Case{"a damaged file", validList, {{"deer.txt", {.damaged = true}}}},
          Case{"silence", validList, {{"manifest.sha256", {.silent = true}}}}}) {
        SCOPED_TRACE(each.name);
        PutFile(servedFolder + "/manifest.json", each.fileList);
        port.fileFaults = each.faults;
        Start();
        EXPECT_EQ(AssetText("hills") + ", " + AssetText("deer"), "old hills, old deer");
    }
}

TEST_F(PackageUpdateTest, AnUpdateWithWhichTheGameCantStartIsntInstalledAgain) {
    for (const char* expectedHills : {"new hills", "old hills"}) {
        Start();
        EXPECT_EQ(AssetText("hills"), expectedHills);
        ResHotUpdate::RejectLastUpdate();
    }
}

TEST_F(PackageUpdateTest, ASlowServerDelaysTheStartByAMinuteAtMost) {
    Settings::Set("web.patience", "1000");
    port.fileFaults["manifest.sha256"] = {.silent = true};
    Assets::OpenAll(installedFolder);
    const AsyncProcess process = AssetKit::ResMgr::Instance().Init({});
    for (int second = 0; second <= 60; ++second) runtime->Step(1);
    EXPECT_TRUE(Until([&] { return process.IsDone(); }, 1000));
}

TEST_F(PackageUpdateTest, KnowsWhichFilesCameWithTheGame) {
    Start();
    const InternalQueryServices shippedFiles;
    EXPECT_TRUE(shippedFiles.QueryPackagedAssets("DefaultPackage", "oak.txt"));
    EXPECT_FALSE(shippedFiles.QueryPackagedAssets("DefaultPackage", "elk.txt"));
    EXPECT_EQ(RemoteServices().GetRemoteMainURL("a"), port.Address() + "/files/Android/Assets/1.0/a");
    std::string logText;
    const int listener = Log::Listen([&](const Log::Line& line) { logText += line.text + "\n"; });
    auto versionRequest = StartOnRoot(ResHotUpdate::UpdatePackageVersion());
    EXPECT_TRUE(Until([&] { return !versionRequest.Running(); }));
    Log::Unlisten(listener);
    EXPECT_NE(logText.find("Updated package Version : 1.0"), std::string::npos) << logText;
}

} // namespace
