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

std::string Upper(std::string text) {
    for (char& letter : text) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return text;
}

struct DownloadMgrTest : testing::Test, FileServer {
    DownloadMgr* mgr = GM::Instance()->InitSystemManager(std::make_unique<DownloadMgr>());
    nlohmann::json files;

    DownloadMgrTest() { Application::SetPackagedFolder(data + "/packaged"); }

    nlohmann::json& Offer(const std::string& name, const std::string& bytes,
                          const std::string& category = "weapon") {
        Put(folder + "/" + name, bytes);
        return files["Android"][category][category][name] = {
                   {"assetName", name},
                   {"url", port.Address() + "/files/" + name},
                   {"length", std::to_string(bytes.size())},
                   {"md5", Upper(FileDigest("MD5", folder + "/" + name))},
                   {"savePath", "Android/" + category}};
    }
    void Init() {
        Put(GameConstKey::PATH_DOWNLOAD_RES_FILE(), files.dump());
        AsyncProcess step = mgr->Init({});
        EXPECT_TRUE(Until([&] { return step.IsDone(); }));
    }
    std::string Here(const std::string& name, const std::string& category = "weapon") const {
        return ReadFile(HUtils::DataPathWithPlatform() + category + "/" + name).value_or("");
    }
};

TEST_F(DownloadMgrTest, TenDownloadsRunAtOnceAndAnUrgentOneIsNext) {
    for (int i = 0; i < 13; ++i) Offer(std::to_string(i), "file " + std::to_string(i));
    Init();
    port.fileFaults[""] = {.seconds = 0.2f, .times = 10};
    std::vector<std::string> begun;
    std::vector<std::shared_ptr<DownloadBase>> all;
    for (int i = 0; i < 13; ++i) {
        const auto priority = i == 12 ? DownloadPriorty::High : DownloadPriorty::Queue;
        if (i == 12) Until([&] { return begun.size() == 10; });
        all.push_back(DownloadMgr::Download("weapon", "weapon", std::to_string(i), priority));
        all.back()->AddDownloadStartCallBack([&](DownloadBase& each) { begun.push_back(each.assetName); });
    }
    EXPECT_EQ(DownloadMgr::Download("weapon", "weapon", "11", DownloadPriorty::Queue), all[11])
        << "it is still in the queue";
    EXPECT_TRUE(Until(
        [&] { return std::all_of(all.begin(), all.end(), [](auto& each) { return each->IsComplete; }); }));
    ASSERT_EQ(begun.size(), 13);
    EXPECT_EQ(begun[0], "9") << "the first in the queue starts last";
    EXPECT_TRUE(begun[10] == "12" || begun[11] == "12" || begun[12] == "12");
    EXPECT_EQ(Here("12"), "file 12");
    EXPECT_NE(DownloadMgr::Download("weapon", "weapon", "11", DownloadPriorty::Queue), all[11])
        << "a finished download must not be reused";
}

TEST_F(DownloadMgrTest, ADownloadStoppedInTheQueueCanBeRequestedAgain) {
    Offer("reed", "the rifle");
    Init();
    const auto stopped = DownloadMgr::Download("weapon", "weapon", "reed", DownloadPriorty::Queue);
    stopped->Stop();
    const auto again = DownloadMgr::Download("weapon", "weapon", "reed", DownloadPriorty::Queue);
    EXPECT_NE(again, stopped);
    EXPECT_TRUE(Until([&] { return again->IsComplete; }));
    EXPECT_EQ(Here("reed"), "the rifle");
}

TEST_F(DownloadMgrTest, AGroupDownloadsMissingFilesAndResumesPartialOnes) {
    Offer("reed.json", std::string(50'000, 'a'));
    Offer("reed.png", std::string(50'000, 'b'));
    Offer("moor", "whole");
    Put(HUtils::DataPathWithPlatform() + "weapon/moor", "whole");
    Put(HUtils::DataPathWithPlatform() + "weapon/reed.png.temp", std::string(20'000, 'b'));
    Init();
    port.fileFaults["reed.json"] = {.breaksAt = 30'000};
    const auto group = DownloadMgr::Download("weapon", DownloadPriorty::Queue);
    EXPECT_EQ(group->TotalLength(), 80'000);
    EXPECT_EQ(DownloadMgr::Download("weapon", DownloadPriorty::Queue), group);
    int completed = 0, resumed = 0;
    float last = 0;
    CombineDownloader watch(std::vector<std::shared_ptr<DownloadBase>>{group, nullptr});
    group->AddDownloadCompleteCallBack([&](DownloadBase&) { ++completed; });
    group->AddDownloadingCallBack([&](int64_t, float part) { last = part; });
    group->AddMultipleDownloadResumeCallBack([&] { ++resumed; });
    EXPECT_TRUE(Until([&] { return group->IsComplete; }));
    EXPECT_EQ(completed, 1);
    EXPECT_GE(resumed, 1);
    EXPECT_FLOAT_EQ(last, 100'000.0f / 80'000) << "the existing part counts, too";
    EXPECT_EQ(watch.NowLength(), 100'000);
    EXPECT_EQ(Here("reed.json"), std::string(50'000, 'a'));
    EXPECT_EQ(Here("reed.png"), std::string(50'000, 'b'));
    const auto nothing = DownloadMgr::Download("weapon", DownloadPriorty::Queue);
    EXPECT_TRUE(Until([&] { return nothing->IsComplete; })) << "it must complete although nothing is missing";
}

TEST_F(DownloadMgrTest, AGroupMayFetchAllAtOnce) {
    Offer("moor", "never comes");
    Offer("reed", "the rifle");
    Init();
    port.fileFaults["moor"] = {.silent = true};
    const auto group = DownloadMgr::Download("weapon", DownloadPriorty::Queue);
    group->SetParallel(true);
    EXPECT_TRUE(Until([&] { return Here("reed") == "the rifle"; })) << "it doesn't wait for the other";
    TimeoutAsyncOperation patience([&] { return !group->IsComplete; }, 1);
    EXPECT_TRUE(Until([&] { return !patience.IsBusy(); }));
    EXPECT_TRUE(patience.IsTimeout);
}

struct Weapon {
    int weaponID = 7;
    std::string name = "Reed";
};

TEST_F(DownloadMgrTest, AFailedFileIsReportedAndFreesItsPlace) {
    Offer("reed", "the rifle")["md5"] = std::string(32, 'A');
    Offer("outside", "x")["savePath"] = "../..";
    Init();
    EXPECT_FALSE(DownloadMgr::Download("weapon", "weapon", "outside", DownloadPriorty::Queue));
    EXPECT_FALSE(DownloadMgr::Download("weapon", "weapon", "nowhere", DownloadPriorty::Queue));
    EXPECT_FALSE(DownloadMgr::DownloadSpanWeapon(Weapon{.name = "Moor"}))
        << "an empty group would seem complete";
    const auto group =
        std::dynamic_pointer_cast<MultipleDownloader>(DownloadMgr::DownloadSpanWeapon(Weapon()));
    ASSERT_TRUE(group);
    EXPECT_EQ(DownloadMgr::DownloadSpanWeapon(Weapon()), group) << "it is still running";
    size_t errors = 0;
    group->AddMultipleDownloadErrorCallBack(
        [&](MultipleDownloader&, const std::vector<DownloaderError>& all) { errors = all.size(); });
    EXPECT_TRUE(Until([&] { return errors > 0; }));
    EXPECT_TRUE(group->HasEnded());
    EXPECT_FALSE(DownloadMgr::WeaponFileExit(Weapon()));
    EXPECT_NE(DownloadMgr::DownloadSpanWeapon(Weapon()), group);
}

TEST_F(DownloadMgrTest, OutdatedFilesAreDeletedAtTheStartIfHashesAreChecked) {
    for (const bool judges : {false, true}) {
        Offer("reed", "new");
        Offer("moor", "same");
        Offer("fern", "without a hash")["md5"] = "";
        Put(HUtils::DataPathWithPlatform() + "weapon/reed", "old");
        Put(HUtils::DataPathWithPlatform() + "weapon/moor", "same");
        Put(HUtils::DataPathWithPlatform() + "weapon/fern", "without a hash");
        Preferences().SetInt("IngoreJudgeAsset", judges ? 0 : 1);
        Init();
        runtime->Run(0.5);
        EXPECT_EQ(Here("reed"), judges ? "" : "old");
        EXPECT_EQ(Here("moor"), "same");
        EXPECT_EQ(Here("fern"), "without a hash");
    }
    Put(HUtils::DataPathWithPlatform() + "weapon/reed.temp", "half");
    mgr->RemoveTempFile();
    EXPECT_EQ(Here("reed.temp") + Here("moor"), "same");
}

TEST_F(DownloadMgrTest, AnUnreadableIndexCompletesTheStepWithoutDownloads) {
    for (const char* text :
         {"", "{\"Android\": [1", "{\"Android\": {\"weapon\": {\"weapon\": {\"reed\": 3}}}}"}) {
        Put(GameConstKey::PATH_DOWNLOAD_RES_FILE(), text);
        AsyncProcess step = mgr->Init({});
        EXPECT_TRUE(Until([&] { return step.IsDone(); }));
        EXPECT_FALSE(DownloadMgr::Download("weapon", "weapon", "reed", DownloadPriorty::Queue));
        EXPECT_FALSE(DownloadMgr::Download("weapon", DownloadPriorty::Queue));
    }
}

TEST_F(DownloadMgrTest, EveryRequestForATextIsAnswered) {
    Put(folder + "/notes", "hello");
    std::vector<std::string> heard;
    for (const char* name : {"notes", "notes", "nothing"})
        mgr->DownloadNetworkText(
            port.Address() + "/files/" + name, [&](const std::string& text) { heard.push_back(text); },
            DownloadPriorty::Queue);
    EXPECT_TRUE(Until([&] { return heard.size() == 3; }));
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "hello"), 2);
}

} // namespace
