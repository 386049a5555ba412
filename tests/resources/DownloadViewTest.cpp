// The view that shows downloads, with each kind of download.
#include <gtest/gtest.h>

#include "game/resources/updates/Downloader.h"
#include "tests/resources/DownloadView.h"
#include "tests/resources/FileServer.h"

using namespace game;

namespace {

struct DownloadViewTest : testing::Test, FileServer {
    Ref<DownloadUI> view = MakeDownloadView();
    int callbackCalls = 0;
    std::function<void()> callback = [this] { ++callbackCalls; };

    DownloadViewTest() { PutFile(servedFolder + "/howl", std::string(1572864, 'h')); }
    std::shared_ptr<Downloader> HowlDownload() const {
        DownloadInfo info{.assetName = "howl", .url = port.Address() + "/files/howl", .length = "1572864"};
        return std::make_shared<Downloader>(info);
    }
};

TEST_F(DownloadViewTest, ShowsTheManagersDownloadsAndReportsTheEndOnce) {
    port.fileFaults["howl"] = {.breaksAt = 1'000'000};
    const auto firstDownload = HowlDownload(), secondDownload = HowlDownload();
    view->SetDownloader(firstDownload, callback);
    view->SetDownloader(secondDownload, callback); // replaces the first
    EXPECT_EQ(view->total->text, "1.50");
    EXPECT_EQ(view->now->text, "0");
    secondDownload->Start();
    EXPECT_TRUE(Until([&] { return view->now->text == "0.95"; })) << view->now->text;
    EXPECT_TRUE(Until([&] { return secondDownload->IsComplete; }));
    EXPECT_EQ(callbackCalls, 1);
    EXPECT_FALSE(view->object->ActiveSelf());
    view->SetDownloader(std::shared_ptr<DownloadBase>(), callback);
    EXPECT_FALSE(view->object->ActiveSelf());
}

TEST_F(DownloadViewTest, ShowsAFileOfAnUpdateAndWhenItFails) {
    view->SetDownloadItem(nullptr, callback);
    EXPECT_TRUE(view->object->ActiveSelf());
    const auto missingItem =
        std::make_shared<HttpDownloadItem>(port.Address() + "/files/nothing", dataFolder + "/content");
    view->SetDownloadItem(missingItem, callback);
    missingItem->StartDownload();
    EXPECT_TRUE(
        Until([&] { return view->errorText->object->ActiveSelf() && !view->progressTextGO->ActiveSelf(); }));
    const auto item =
        std::make_shared<HttpDownloadItem>(port.Address() + "/files/howl", dataFolder + "/content");
    view->SetDownloadItem(item, callback); // replaces the first download, but not its callback
    EXPECT_TRUE(view->progressTextGO->ActiveSelf());
    item->StartDownload();
    EXPECT_TRUE(Until([&] { return item->IsDownloadComplete; }));
    EXPECT_EQ(callbackCalls, 2);
    EXPECT_FALSE(view->object->ActiveSelf());
    EXPECT_EQ(ReadFile(dataFolder + "/content/howl")->size(), 1572864);
}

} // namespace
