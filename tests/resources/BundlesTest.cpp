// Bundles that depend on each other, and the table that lists the bundle of each asset.
#include <gtest/gtest.h>

#include "game/core/GameDebug.h"
#include "game/resources/HUtils.h"
#include "game/resources/bundles/ABManifestLoader.h"
#include "game/resources/bundles/ResMgr.h"
#include "game/spare/resources/ABResManager.h"
#include "tests/resources/FileServer.h"

using namespace game;

namespace {

struct BundlesTest : testing::Test, FileServer {
    const std::string bundles = HUtils::DataPathWithPlatform();
    ResMgr& resources = ResMgr::Instance();

    BundlesTest() {
        // "rifle" depends on "wood". "wood" and "oil" depend on each other.
        Pack(bundles + "Android",
             {{"BundleManifest.txt", R"({"rifle": ["wood"], "wood": ["oil"], "oil": ["wood"]})"}}, {}, "");
        Pack(bundles + "rifle", {{"reed.txt", "a rifle"}});
        Pack(bundles + "wood", {{"ash.txt", "wood"}});
        Pack(bundles + "oil", {{"flax.txt", "oil"}});
        resources.ResourceDatas["Assets/HotRes/reed"] = {
            .assetName = "Assets/HotRes/reed", .abName = "rifle", .chapter = "1", .abPath = "rifle"};
        bool isRead = false;
        ABManifestLoader::GetInstance().SetFinish([&] { isRead = true; });
        StartOnRoot(ABManifestLoader::GetInstance().LoadManifestFile());
        EXPECT_TRUE(Until([&] { return isRead; }));
    }
    static std::string Text(const std::shared_ptr<Asset>& asset) {
        const auto text = std::dynamic_pointer_cast<TextAsset>(asset);
        return text ? text->text : "none";
    }
};

TEST_F(BundlesTest, ABundleOpensAfterItsDependenciesAndIsClosedAgain) {
    EXPECT_EQ(ABManifestLoader::GetInstance().RetrivaAllAssetName("rifle"),
              (std::vector<std::string>{"wood", "oil"}));
    std::string got;
    size_t open = 0;
    auto mgr = std::make_shared<MultiABMgr>(
        "weapons", "rifle", [&](const std::string&) { open = resources.singleABDic.size(); }, BundleArgs{7},
        [&](std::shared_ptr<Asset> asset, const BundleArgs& args) {
            got = Text(asset) + std::to_string(std::any_cast<int>(args.at(0)));
        },
        true);
    resources.DicAllChapter["1"]["rifle"] = mgr;
    StartOnRoot(mgr->LoadAssetBundle("rifle"));
    EXPECT_TRUE(Until([&] { return !got.empty(); }));
    EXPECT_EQ(got, "a rifle7");
    EXPECT_EQ(open, 3) << "wood and oil must be open, too";
    runtime->Run(0.1);
    EXPECT_TRUE(resources.singleABDic.empty());
    got.clear();
    mgr->LoadAsset("rifle", "Assets/HotRes/reed", {8}, [&](auto asset, auto&) { got = Text(asset); }, true);
    EXPECT_EQ(got, "a rifle") << "it must be cached";
}

TEST_F(BundlesTest, CallbacksAreAlsoCalledForMissingAssets) {
    int told = 0;
    const OnBundleAsset none = [&](std::shared_ptr<Asset> asset, const BundleArgs&) { told += !asset; };
    auto mgr = std::make_shared<MultiABMgr>("weapons", "../moor", nullptr, BundleArgs{}, none, false);
    StartOnRoot(mgr->LoadAssetBundle("../moor"));
    Put(bundles + "pvpequipment/coat/manifest.json", "{ no list");
    for (int i = 0; i < 2; ++i) StartOnRoot(resources.LoadEquipmentAsyc("Coat", "coat", "red", none, {}));
    resources.LoadAsset("unknown", {}, none, false);
    EXPECT_TRUE(Until([&] { return told == 4; })) << told;
    auto all = GameAssetBundleLoader::Instance().StartLoadABDepends();
    EXPECT_TRUE(Until([&] { return all.IsDone(); }));
}

TEST_F(BundlesTest, AssetsAreFoundByTheTableAndInEquipmentBundles) {
    Pack(bundles + "pvpequipment/coat", {{"red.prefab.txt", "a coat"}}, {}, "Assets/HotRes/Coat/coat/");
    Pack(folder, {{"ResourceData.json", R"([{"assetName": "flax", "abPath": "oil"}])"}, {"oil.txt", "oil"}});
    ASSERT_TRUE(Assets::Open(folder));
    resources.ResInit();
    std::string got;
    const OnBundleAsset take = [&](std::shared_ptr<Asset> asset, const BundleArgs&) {
        got += Text(asset) + ", ";
    };
    StartOnRoot(resources.LoadEquipmentAsyc("Coat", "coat", "red", take, {})); // opens the bundle
    StartOnRoot(resources.LoadEquipmentAsyc("Coat", "coat", "red", take, {})); // uses the open bundle
    StartOnRoot(resources.ClearEquipmentAssetBundle());
    EXPECT_TRUE(Until([&] { return resources.EquipmentAB.empty(); }));
    EXPECT_EQ(got, "a coat, a coat, ") << "both requests must be answered";
    resources.LoadAsset("flax", {}, take, false);
    EXPECT_TRUE(Until([&] { return got.ends_with("oil, "); })) << got;
}

TEST_F(BundlesTest, PreloadedBundlesIgnoreUpperAndLowerCase) {
    resources.PreloadBundle("Wood");
    ASSERT_TRUE(resources.preloadAB.contains("wood"));
    const auto bundle = resources.preloadAB["wood"];
    const auto ash = bundle->Load("Assets/HotRes/ash");
    resources.UnloadPreloadAB("WOOD");
    EXPECT_FALSE(bundle->IsOpen());
    EXPECT_EQ(Text(ash), "wood") << "loaded assets must stay";
    EXPECT_FALSE(resources.LoadAudio("wolf"));
}

} // namespace
