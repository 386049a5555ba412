#include <gtest/gtest.h>

#include "game/resources/ResMgr.h"
#include "game/spare/resources/FullPath.h"
#include "tests/assets/Packed.h"
#include "tests/resources/DownloadView.h"

using namespace game;

namespace {

struct AssetKitTest : testing::Test {
    Packed packed{{{"Assets/HotRes/Hunt/a.txt", std::string(1572864, 'a')},
                   {"Assets/HotRes/Weapon/Reed/Prefab/Prefab.prefab.txt", "reed"}}};
    AssetKit::ResMgr& assets = AssetKit::ResMgr::Instance();
};

TEST_F(AssetKitTest, ExistingFilesNeedNoDownload) {
    auto view = MakeDownloadView();
    auto download = assets.DownloaderByTags({"Hunt"});
    EXPECT_EQ(download->FileCount(), 0) << "otherwise, the hunt wouldn't begin";
    view->SetDownloader(download);
    EXPECT_FALSE(view->object->ActiveSelf());
}

TEST_F(AssetKitTest, AStalledDownloadIsShownAndRetried) {
    std::filesystem::remove(packed.Folder() + "/0");
    auto view = MakeDownloadView();
    auto download = assets.DownloaderByTags({"Hunt"});
    int runs = 0;
    download->onDone.Add([&](AssetDownload&) { ++runs; });
    download->Begin();
    view->SetDownloader(download);
    EXPECT_EQ(view->total->text, "1.50");
    EXPECT_EQ(view->now->text, "0.00");
    packed.runtime.Run(1.5);
    EXPECT_TRUE(view->progressTextGO->ActiveSelf()) << "the error text must wait for two seconds";
    packed.runtime.Run(1);
    EXPECT_TRUE(view->errorText->object->ActiveSelf());
    EXPECT_FALSE(view->progressTextGO->ActiveSelf());
    EXPECT_EQ(runs, 1);
    packed.runtime.Run(1);
    EXPECT_EQ(runs, 2);
    Destroy(view->object);
    packed.runtime.Run(4); // the view is gone, so nothing may use it
    EXPECT_EQ(runs, 3);
}

TEST_F(AssetKitTest, TheStartGoesOnWithoutTheCommonAtlas) {
    AsyncProcess step;
    step.SetComplete(); // as left by an earlier run
    EXPECT_FALSE(assets.Init(step).IsDone());
    EXPECT_TRUE(packed.Frames([&] { return step.IsDone(); }));
}

TEST_F(AssetKitTest, AssetsAreFoundBelowTheGamesFolder) {
    EXPECT_TRUE(assets.LoadAssets<TextAsset>("Hunt\\a"));
    EXPECT_FALSE(assets.LoadAssets<TextAsset>("../Hunt/a.txt"));
    EXPECT_FALSE(assets.LoadAssets<TextAsset>("Assets/HotRes/Hunt/a.txt"));
    EXPECT_TRUE(AssetKit::LoadAssetsAutoReleaseFullPath<TextAsset>("Hunt/a"));
    EXPECT_FALSE(AssetKit::LoadAssetsAutoReleaseFullPath<TextAsset>("Assets/HotRes/Hunt/a"));
    const auto parts = assets.LoadSubAssetsAsync<TextAsset>("Hunt/a");
    EXPECT_TRUE(parts.Result().empty());
    EXPECT_TRUE(packed.Frames([&] { return !parts.IsBusy(); }));
    EXPECT_EQ(parts.Result().size(), 1);
    std::string weapon = "none";
    assets.LoadWeapon<TextAsset>("Reed", "Prefab/Prefab",
                                 [&](auto text) { weapon = text ? text->text : ""; });
    EXPECT_EQ(weapon, "none") << "the answer comes in a later frame";
    packed.Frames([&] { return weapon != "none"; });
    EXPECT_EQ(weapon, "reed");
}

} // namespace
