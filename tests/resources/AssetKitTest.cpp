#include <gtest/gtest.h>

#include "game/resources/ResMgr.h"
#include "game/spare/resources/FullPath.h"
#include "tests/assets/Packed.h"
#include "tests/resources/DownloadView.h"

using namespace game;

namespace {

struct AssetKitTest : testing::Test {
    Packed package{{{"Assets/HotRes/Hunt/a.txt", std::string(1572864, 'a')},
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
    std::filesystem::remove(package.Folder() + "/0");
    auto view = MakeDownloadView();
    auto download = assets.DownloaderByTags({"Hunt"});
    int attempts = 0;
    download->onDone.Add([&](AssetDownload&) { ++attempts; });
    download->Begin();
    view->SetDownloader(download);
    EXPECT_EQ(view->total->text, "1.50");
    EXPECT_EQ(view->now->text, "0.00");
    package.runtime.Run(1.5);
    EXPECT_TRUE(view->progressTextGO->ActiveSelf()) << "the error text must wait for two seconds";
    package.runtime.Run(1);
    EXPECT_TRUE(view->errorText->object->ActiveSelf());
    EXPECT_FALSE(view->progressTextGO->ActiveSelf());
    EXPECT_EQ(attempts, 1);
    package.runtime.Run(1);
    EXPECT_EQ(attempts, 2);
    Destroy(view->object);
    package.runtime.Run(4); // the view is gone, so nothing may use it
    EXPECT_EQ(attempts, 3);
}

TEST_F(AssetKitTest, TheStartGoesOnWithoutTheCommonAtlas) {
    AsyncProcess process;
    process.SetComplete(); // as left by an earlier run
    EXPECT_FALSE(assets.Init(process).IsDone());
    EXPECT_TRUE(package.Frames([&] { return process.IsDone(); }));
}

TEST_F(AssetKitTest, AssetsAreFoundBelowTheGamesFolder) {
    EXPECT_TRUE(assets.LoadAssets<TextAsset>("Hunt\\a"));
    EXPECT_FALSE(assets.LoadAssets<TextAsset>("../Hunt/a.txt"));
    EXPECT_FALSE(assets.LoadAssets<TextAsset>("Assets/HotRes/Hunt/a.txt"));
    EXPECT_TRUE(AssetKit::LoadAssetsAutoReleaseFullPath<TextAsset>("Hunt/a"));
    EXPECT_FALSE(AssetKit::LoadAssetsAutoReleaseFullPath<TextAsset>("Assets/HotRes/Hunt/a"));
    const auto subAssets = assets.LoadSubAssetsAsync<TextAsset>("Hunt/a");
    EXPECT_TRUE(subAssets.Result().empty());
    EXPECT_TRUE(package.Frames([&] { return !subAssets.IsBusy(); }));
    EXPECT_EQ(subAssets.Result().size(), 1);
    std::string weaponText = "none";
    assets.LoadWeapon<TextAsset>("Reed", "Prefab/Prefab",
                                 [&](auto text) { weaponText = text ? text->text : ""; });
    EXPECT_EQ(weaponText, "none") << "the answer comes in a later frame";
    package.Frames([&] { return weaponText != "none"; });
    EXPECT_EQ(weaponText, "reed");
}

} // namespace
