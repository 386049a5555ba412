// A game downloads missing files, even from a faulty server.
#include "engine/assets/Fetching.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "tests/resources/FileServer.h"

using namespace engine;

namespace {

const std::string kHowl(200'000, 'h');

struct FetchingTest : testing::Test, FileServer {
    const std::string installed = data + "/installed";

    FetchingTest() {
        Pack(folder, {{"Audio/wolf howl.txt", kHowl}}, {"Hunt"});
        Put(installed + "/manifest.json", *ReadFile(folder + "/manifest.json"));
        Assets::Open(installed);
        Fetching::From(port.Address() + "/files/Android/Assets/1.0/");
    }
    std::string Fetched() const {
        const auto text = Assets::Load<TextAsset>("Assets/HotRes/Audio/wolf howl");
        return text ? text->text : "";
    }
};

TEST_F(FetchingTest, ABadServerCostsTimeButNoContent) {
    using Fault = desktop::LoopbackPort::Fault;
    struct Case {
        const char* name;
        Fault fault;
        bool comes;
    };
    for (const Case& each :
         {Case{"breaks off, and goes on where it stopped", {.breaksAt = 150'000}, true},
          Case{"late", {.seconds = 0.3f}, true}, Case{"silent", {.silent = true, .times = 1}, true},
          Case{"damaged twice", {.damaged = true, .times = 2}, true},
          Case{"damaged", {.damaged = true}, false}}) {
        SCOPED_TRACE(each.name);
        std::filesystem::remove_all(data + "/fetched");
        port.fileFaults = {{"Audio/wolf howl.txt", each.fault}};
        auto download = Assets::DownloadByTags({"Hunt"});
        ASSERT_EQ(download->FileCount(), 1);
        int errors = 0;
        download->onError = [&](const std::string&, const std::string&) { ++errors; };
        download->Begin();
        EXPECT_TRUE(Until([&] { return !download->IsBusy(); }));
        EXPECT_EQ(download->State() == AssetDownload::Status::Succeeded, each.comes);
        EXPECT_EQ(errors, each.comes ? 0 : 1);
        EXPECT_EQ(download->CurrentBytes(), each.comes ? 200'000 : 0);
        EXPECT_EQ(Assets::NeedsDownload("Assets/HotRes/Audio/wolf howl"), !each.comes);
        EXPECT_EQ(Fetched() == kHowl, each.comes);
        Assets::UnloadUnused();
    }
}

TEST_F(FetchingTest, AFileWithAWrongLengthOrHashIsRejected) {
    const PackedFile right = Package::Open(folder)->Files().front();
    const std::string part = Fetching::PlaceOf(right) + ".part";
    struct Case {
        const char* name;
        std::function<void(PackedFile&)> spoil;
    };
    for (const Case& each :
         {Case{"shorter than told", [](PackedFile& file) { ++file.size; }},
          Case{"longer than told", [](PackedFile& file) { --file.size; }},
          Case{"a hash that leads elsewhere", [](PackedFile& file) { file.hash = "../../a"; }},
          Case{"full disk", [&](PackedFile&) {
                   std::filesystem::create_directories(data + "/fetched");
                   std::filesystem::create_symlink("/dev/full", part);
               }}}) {
        SCOPED_TRACE(each.name);
        std::filesystem::remove_all(data + "/fetched");
        PackedFile file = right;
        each.spoil(file);
        std::string fault;
        auto fetching = Fetching::Begin(
            {file}, {.onError = [&](const std::string&, const std::string& what) { fault = what; }});
        EXPECT_TRUE(Until([&] { return !fetching->IsBusy(); }));
        EXPECT_FALSE(fetching->HasAll());
        EXPECT_NE(fault, "");
        EXPECT_EQ(Fetched(), "");
    }
}

TEST_F(FetchingTest, AFileRequestedTwiceIsDownloadedOnceAndKept) {
    port.fileFaults[""] = {.seconds = 0.2f, .times = 1};
    auto one = Assets::DownloadByTags({"Hunt"}), other = Assets::DownloadByTags({"Hunt", "Chapter1"});
    one->Begin();
    other->Begin();
    EXPECT_TRUE(Until([&] { return !one->IsBusy() && !other->IsBusy(); }));
    EXPECT_EQ(one->State(), AssetDownload::Status::Succeeded);
    EXPECT_EQ(other->State(), AssetDownload::Status::Succeeded);
    EXPECT_EQ(Assets::DownloadByTags({"Hunt"})->FileCount(), 0);
}

} // namespace
