// A game downloads missing files, even from a faulty server.
#include "engine/assets/Fetching.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "tests/resources/FileServer.h"

using namespace engine;

namespace {

const std::string kHowlText(200'000, 'h');

struct FetchingTest : testing::Test, FileServer {
    const std::string installedFolder = dataFolder + "/installed";

    FetchingTest() {
        WritePackage(servedFolder, {{"Audio/wolf howl.txt", kHowlText}}, {"Hunt"});
        PutFile(installedFolder + "/manifest.json", *ReadFile(servedFolder + "/manifest.json"));
        Assets::Open(installedFolder);
        Fetching::SetServerAddress(port.Address() + "/files/Android/Assets/1.0/");
    }
    std::string FetchedText() const {
        const auto text = Assets::Load<TextAsset>("Assets/HotRes/Audio/wolf howl");
        return text ? text->text : "";
    }
};

TEST_F(FetchingTest, ABadServerCostsTimeButNoContent) {
    using Fault = desktop::LoopbackPort::Fault;
    struct Case {
        const char* name;
        Fault fault;
        bool isDownloaded;
    };
    for (const Case& each :
         {Case{"breaks off, and goes on where it stopped", {.breaksAt = 150'000}, true},
          Case{"late", {.seconds = 0.3f}, true}, Case{"silent", {.silent = true, .times = 1}, true},
          Case{"damaged twice", {.damaged = true, .times = 2}, true},
          Case{"damaged", {.damaged = true}, false}}) {
        SCOPED_TRACE(each.name);
        std::filesystem::remove_all(dataFolder + "/fetched");
        port.fileFaults = {{"Audio/wolf howl.txt", each.fault}};
        auto download = Assets::DownloadByTags({"Hunt"});
        ASSERT_EQ(download->FileCount(), 1);
        int errors = 0;
        download->onError = [&](const std::string&, const std::string&) { ++errors; };
        download->Begin();
        EXPECT_TRUE(Until([&] { return !download->IsBusy(); }));
        EXPECT_EQ(download->State() == AssetDownload::Status::Succeeded, each.isDownloaded);
        EXPECT_EQ(errors, each.isDownloaded ? 0 : 1);
        EXPECT_EQ(download->CurrentBytes(), each.isDownloaded ? 200'000 : 0);
        EXPECT_EQ(Assets::NeedsDownload("Assets/HotRes/Audio/wolf howl"), !each.isDownloaded);
        EXPECT_EQ(FetchedText() == kHowlText, each.isDownloaded);
        Assets::UnloadUnused();
    }
}

TEST_F(FetchingTest, AFileWithAWrongLengthOrHashIsRejected) {
    const PackedFile validFile = Package::Open(servedFolder)->Files().front();
    const std::string partialFile = Fetching::StoragePathOf(validFile) + ".part";
    struct Case {
        const char* name;
        std::function<void(PackedFile&)> addFault;
    };
    for (const Case& each :
         {Case{"shorter than told", [](PackedFile& file) { ++file.size; }},
          Case{"longer than told", [](PackedFile& file) { --file.size; }},
          Case{"a hash that leads elsewhere", [](PackedFile& file) { file.hash = "../../a"; }},
          Case{"full disk", [&](PackedFile&) {
                   std::filesystem::create_directories(dataFolder + "/fetched");
                   std::filesystem::create_symlink("/dev/full", partialFile);
               }}}) {
        SCOPED_TRACE(each.name);
        std::filesystem::remove_all(dataFolder + "/fetched");
        PackedFile file = validFile;
        each.addFault(file);
        std::string error;
        auto fetching = Fetching::Begin(
            {file}, {.onError = [&](const std::string&, const std::string& message) { error = message; }});
        EXPECT_TRUE(Until([&] { return !fetching->IsBusy(); }));
        EXPECT_FALSE(fetching->HasAll());
        EXPECT_NE(error, "");
        EXPECT_EQ(FetchedText(), "");
    }
}

TEST_F(FetchingTest, AFileRequestedTwiceIsDownloadedOnceAndKept) {
    port.fileFaults[""] = {.seconds = 0.2f, .times = 1};
    auto firstDownload = Assets::DownloadByTags({"Hunt"}),
         secondDownload = Assets::DownloadByTags({"Hunt", "Chapter1"});
    firstDownload->Begin();
    secondDownload->Begin();
    EXPECT_TRUE(Until([&] { return !firstDownload->IsBusy() && !secondDownload->IsBusy(); }));
    EXPECT_EQ(firstDownload->State(), AssetDownload::Status::Succeeded);
    EXPECT_EQ(secondDownload->State(), AssetDownload::Status::Succeeded);
    EXPECT_EQ(Assets::DownloadByTags({"Hunt"})->FileCount(), 0);
}

} // namespace
