// Downloads listed in an index: their queue, their groups, and how they handle errors.
#include "game/resources/updates/DownloadMgr.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "engine/services/Preferences.h"
#include "game/resources/GameConstKey.h"
#include "game/resources/HUtils.h"
#include "game/spare/resources/CombineDownloader.h"
#include "game/spare/resources/TimeoutAsyncOperation.h"
#include "tests/resources/FileServer.h"

using namespace game;

namespace {

std::string UpperCase(std::string text) {
    for (char& letter : text) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return text;
}

struct DownloadMgrTest : testing::Test, FileServer {
    DownloadMgr* mgr = GM::Instance()->InitSystemManager(std::make_unique<DownloadMgr>());
    nlohmann::json files;

    DownloadMgrTest() { Application::SetPackagedFolder(dataFolder + "/packaged"); }

    nlohmann::json& OfferFile(const std::string& name, const std::string& bytes,
                              const std::string& category = "weapon") {
        PutFile(servedFolder + "/" + name, bytes);
        return files["Android"][category][category][name] = {
                   {"assetName", name},
                   {"url", port.Address() + "/files/" + name},
                   {"length", std::to_string(bytes.size())},
                   {"md5", UpperCase(FileDigest("MD5", servedFolder + "/" + name))},
                   {"savePath", "Android/" + category}};
    }
    void Init() {
        PutFile(GameConstKey::PATH_DOWNLOAD_RES_FILE(), files.dump());
        AsyncProcess process = mgr->Init({});
        EXPECT_TRUE(Until([&] { return process.IsDone(); }));
    }
    std::string LocalContent(const std::string& name, const std::string& category = "weapon") const {
        return ReadFile(HUtils::DataPathWithPlatform() + category + "/" + name).value_or("");
    }
};

TEST_F(DownloadMgrTest, TenDownloadsRunAtOnceAndAnUrgentOneIsNext) {
    for (int i = 0; i < 13; ++i) OfferFile(std::to_string(i), "file " + std::to_string(i));
    Init();
    port.fileFaults[""] = {.seconds = 0.2f, .times = 10};
    std::vector<std::string> startedNames;
    std::vector<std::shared_ptr<DownloadBase>> downloads;
    for (int i = 0; i < 13; ++i) {
        const auto priority = i == 12 ? DownloadPriorty::High : DownloadPriorty::Queue;
        if (i == 12) Until([&] { return startedNames.size() == 10; });
        downloads.push_back(DownloadMgr::Download("weapon", "weapon", std::to_string(i), priority));
        downloads.back()->AddDownloadStartCallBack(
            [&](DownloadBase& each) { startedNames.push_back(each.assetName); });
    }
    EXPECT_EQ(DownloadMgr::Download("weapon", "weapon", "11", DownloadPriorty::Queue), downloads[11])
        << "it is still in the queue";
    EXPECT_TRUE(Until([&] {
        return std::all_of(downloads.begin(), downloads.end(), [](auto& each) { return each->IsComplete; });
    }));
    ASSERT_EQ(startedNames.size(), 13);
    EXPECT_EQ(startedNames[0], "9") << "the first in the queue starts last";
    EXPECT_TRUE(startedNames[10] == "12" || startedNames[11] == "12" || startedNames[12] == "12");
    EXPECT_EQ(LocalContent("12"), "file 12");
    EXPECT_NE(DownloadMgr::Download("weapon", "weapon", "11", DownloadPriorty::Queue), downloads[11])
        << "a finished download must not be reused";
}

TEST_F(DownloadMgrTest, ADownloadStoppedInTheQueueCanBeRequestedAgain) {
    OfferFile("reed", "the rifle");
    Init();
    const auto stoppedDownload = DownloadMgr::Download("weapon", "weapon", "reed", DownloadPriorty::Queue);
    stoppedDownload->Stop();
    const auto newDownload = DownloadMgr::Download("weapon", "weapon", "reed", DownloadPriorty::Queue);
    EXPECT_NE(newDownload, stoppedDownload);
    EXPECT_TRUE(Until([&] { return newDownload->IsComplete; }));
    EXPECT_EQ(LocalContent("reed"), "the rifle");
}

TEST_F(DownloadMgrTest, AGroupDownloadsMissingFilesAndResumesPartialOnes) {
    OfferFile("reed.json", std::string(50'000, 'a'));
    OfferFile("reed.png", std::string(50'000, 'b'));
    OfferFile("moor", "whole");
    PutFile(HUtils::DataPathWithPlatform() + "weapon/moor", "whole");
    PutFile(HUtils::DataPathWithPlatform() + "weapon/reed.png.temp", std::string(20'000, 'b'));
    Init();
    port.fileFaults["reed.json"] = {.breaksAt = 30'000};
    const auto group = DownloadMgr::Download("weapon", DownloadPriorty::Queue);
    EXPECT_EQ(group->TotalLength(), 80'000);
    EXPECT_EQ(DownloadMgr::Download("weapon", DownloadPriorty::Queue), group);
    int completions = 0, resumptions = 0;
    float lastFraction = 0;
    CombineDownloader combinedDownload(std::vector<std::shared_ptr<DownloadBase>>{group, nullptr});
    group->AddDownloadCompleteCallBack([&](DownloadBase&) { ++completions; });
    group->AddDownloadingCallBack([&](int64_t, float fraction) { lastFraction = fraction; });
    group->AddMultipleDownloadResumeCallBack([&] { ++resumptions; });
    EXPECT_TRUE(Until([&] { return group->IsComplete; }));
    EXPECT_EQ(completions, 1);
    EXPECT_GE(resumptions, 1);
    EXPECT_FLOAT_EQ(lastFraction, 100'000.0f / 80'000) << "the existing part counts, too";
    EXPECT_EQ(combinedDownload.NowLength(), 100'000);
    EXPECT_EQ(LocalContent("reed.json"), std::string(50'000, 'a'));
    EXPECT_EQ(LocalContent("reed.png"), std::string(50'000, 'b'));
    const auto emptyGroup = DownloadMgr::Download("weapon", DownloadPriorty::Queue);
    EXPECT_TRUE(Until([&] { return emptyGroup->IsComplete; }))
        << "it must complete although nothing is missing";
}

TEST_F(DownloadMgrTest, AGroupMayFetchAllAtOnce) {
    OfferFile("moor", "never comes");
    OfferFile("reed", "the rifle");
    Init();
    port.fileFaults["moor"] = {.silent = true};
    const auto group = DownloadMgr::Download("weapon", DownloadPriorty::Queue);
    group->SetParallel(true);
    EXPECT_TRUE(Until([&] { return LocalContent("reed") == "the rifle"; }))
        << "it doesn't wait for the other";
    TimeoutAsyncOperation timeout([&] { return !group->IsComplete; }, 1);
    EXPECT_TRUE(Until([&] { return !timeout.IsBusy(); }));
    EXPECT_TRUE(timeout.IsTimeout);
}

struct Weapon {
    int weaponID = 7;
    std::string name = "Reed";
};

TEST_F(DownloadMgrTest, AFailedFileIsReportedAndFreesItsPlace) {
    OfferFile("reed", "the rifle")["md5"] = std::string(32, 'A');
    OfferFile("outside", "x")["savePath"] = "../..";
    Init();
    EXPECT_FALSE(DownloadMgr::Download("weapon", "weapon", "outside", DownloadPriorty::Queue));
    EXPECT_FALSE(DownloadMgr::Download("weapon", "weapon", "nowhere", DownloadPriorty::Queue));
    EXPECT_FALSE(DownloadMgr::DownloadSpanWeapon(Weapon{.name = "Moor"}))
        << "an empty group would seem complete";
    const auto group =
        std::dynamic_pointer_cast<MultipleDownloader>(DownloadMgr::DownloadSpanWeapon(Weapon()));
    ASSERT_TRUE(group);
    EXPECT_EQ(DownloadMgr::DownloadSpanWeapon(Weapon()), group) << "it is still running";
    size_t errorCount = 0;
    group->AddMultipleDownloadErrorCallBack(
        [&](MultipleDownloader&, const std::vector<DownloaderError>& errors) { errorCount = errors.size(); });
    EXPECT_TRUE(Until([&] { return errorCount > 0; }));
    EXPECT_TRUE(group->HasEnded());
    EXPECT_FALSE(DownloadMgr::WeaponFileExit(Weapon()));
    EXPECT_NE(DownloadMgr::DownloadSpanWeapon(Weapon()), group);
}

TEST_F(DownloadMgrTest, OutdatedFilesAreDeletedAtTheStartIfHashesAreChecked) {
    for (const bool checksHashes : {false, true}) {
        OfferFile("reed", "new");
        OfferFile("moor", "same");
        OfferFile("fern", "without a hash")["md5"] = "";
        PutFile(HUtils::DataPathWithPlatform() + "weapon/reed", "old");
        PutFile(HUtils::DataPathWithPlatform() + "weapon/moor", "same");
        PutFile(HUtils::DataPathWithPlatform() + "weapon/fern", "without a hash");
        Preferences().SetInt("IngoreJudgeAsset", checksHashes ? 0 : 1);
        Init();
        runtime->Run(0.5);
        EXPECT_EQ(LocalContent("reed"), checksHashes ? "" : "old");
        EXPECT_EQ(LocalContent("moor"), "same");
        EXPECT_EQ(LocalContent("fern"), "without a hash");
    }
    PutFile(HUtils::DataPathWithPlatform() + "weapon/reed.temp", "half");
    mgr->RemoveTempFile();
    EXPECT_EQ(LocalContent("reed.temp") + LocalContent("moor"), "same");
}

TEST_F(DownloadMgrTest, AnUnreadableIndexCompletesTheStepWithoutDownloads) {
    for (const char* text :
         {"", "{\"Android\": [1", "{\"Android\": {\"weapon\": {\"weapon\": {\"reed\": 3}}}}"}) {
        PutFile(GameConstKey::PATH_DOWNLOAD_RES_FILE(), text);
        AsyncProcess process = mgr->Init({});
        EXPECT_TRUE(Until([&] { return process.IsDone(); }));
        EXPECT_FALSE(DownloadMgr::Download("weapon", "weapon", "reed", DownloadPriorty::Queue));
        EXPECT_FALSE(DownloadMgr::Download("weapon", DownloadPriorty::Queue));
    }
}

TEST_F(DownloadMgrTest, EveryRequestForATextIsAnswered) {
    PutFile(servedFolder + "/notes", "hello");
    std::vector<std::string> receivedTexts;
    for (const char* name : {"notes", "notes", "nothing"})
        mgr->DownloadNetworkText(
            port.Address() + "/files/" + name,
            [&](const std::string& text) { receivedTexts.push_back(text); }, DownloadPriorty::Queue);
    EXPECT_TRUE(Until([&] { return receivedTexts.size() == 3; }));
    EXPECT_EQ(std::count(receivedTexts.begin(), receivedTexts.end(), "hello"), 2);
}

} // namespace
