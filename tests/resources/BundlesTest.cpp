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
    const std::string bundlesFolder = HUtils::DataPathWithPlatform();
    ResMgr& resources = ResMgr::Instance();

    BundlesTest() {
        // "rifle" depends on "wood". "wood" and "oil" depend on each other.
        WritePackage(bundlesFolder + "Android",
                     {{"BundleManifest.txt", R"({"rifle": ["wood"], "wood": ["oil"], "oil": ["wood"]})"}}, {},
                     "");
        WritePackage(bundlesFolder + "rifle", {{"reed.txt", "a rifle"}});
        WritePackage(bundlesFolder + "wood", {{"ash.txt", "wood"}});
        WritePackage(bundlesFolder + "oil", {{"flax.txt", "oil"}});
        resources.ResourceDatas["Assets/HotRes/reed"] = {
            .assetName = "Assets/HotRes/reed", .abName = "rifle", .chapter = "1", .abPath = "rifle"};
        bool isRead = false;
        ABManifestLoader::GetInstance().SetFinish([&] { isRead = true; });
        StartOnRoot(ABManifestLoader::GetInstance().LoadManifestFile());
        EXPECT_TRUE(Until([&] { return isRead; }));
    }
    static std::string AssetText(const std::shared_ptr<Asset>& asset) {
        const auto text = std::dynamic_pointer_cast<TextAsset>(asset);
        return text ? text->text : "none";
    }
};

TEST_F(BundlesTest, ABundleOpensAfterItsDependenciesAndIsClosedAgain) {
    EXPECT_EQ(ABManifestLoader::GetInstance().RetrivaAllAssetName("rifle"),
              (std::vector<std::string>{"wood", "oil"}));
    std::string loadedText;
    size_t openCount = 0;
    auto mgr = std::make_shared<MultiABMgr>(
        "weapons", "rifle", [&](const std::string&) { openCount = resources.singleABDic.size(); },
        BundleArgs{7},
        [&](std::shared_ptr<Asset> asset, const BundleArgs& args) {
            loadedText = AssetText(asset) + std::to_string(std::any_cast<int>(args.at(0)));
        },
        true);
    resources.DicAllChapter["1"]["rifle"] = mgr;
    StartOnRoot(mgr->LoadAssetBundle("rifle"));
    EXPECT_TRUE(Until([&] { return !loadedText.empty(); }));
    EXPECT_EQ(loadedText, "a rifle7");
    EXPECT_EQ(openCount, 3) << "wood and oil must be open, too";
    runtime->Run(0.1);
    EXPECT_TRUE(resources.singleABDic.empty());
    loadedText.clear();
    mgr->LoadAsset(
        "rifle", "Assets/HotRes/reed", {8}, [&](auto asset, auto&) { loadedText = AssetText(asset); }, true);
    EXPECT_EQ(loadedText, "a rifle") << "it must be cached";
}

TEST_F(BundlesTest, CallbacksAreAlsoCalledForMissingAssets) {
    int nullAnswers = 0;
    const OnBundleAsset countNullAnswer = [&](std::shared_ptr<Asset> asset, const BundleArgs&) {
        nullAnswers += !asset;
    };
    auto mgr =
        std::make_shared<MultiABMgr>("weapons", "../moor", nullptr, BundleArgs{}, countNullAnswer, false);
    StartOnRoot(mgr->LoadAssetBundle("../moor"));
    PutFile(bundlesFolder + "pvpequipment/coat/manifest.json", "{ no list");
    for (int i = 0; i < 2; ++i)
        StartOnRoot(resources.LoadEquipmentAsyc("Coat", "coat", "red", countNullAnswer, {}));
    resources.LoadAsset("unknown", {}, countNullAnswer, false);
    EXPECT_TRUE(Until([&] { return nullAnswers == 4; })) << nullAnswers;
    auto loadProcess = GameAssetBundleLoader::Instance().StartLoadABDepends();
    EXPECT_TRUE(Until([&] { return loadProcess.IsDone(); }));
}

TEST_F(BundlesTest, AssetsAreFoundByTheTableAndInEquipmentBundles) {
    WritePackage(bundlesFolder + "pvpequipment/coat", {{"red.prefab.txt", "a coat"}}, {},
                 "Assets/HotRes/Coat/coat/");
    WritePackage(servedFolder,
                 {{"ResourceData.json", R"([{"assetName": "flax", "abPath": "oil"}])"}, {"oil.txt", "oil"}});
    ASSERT_TRUE(Assets::Open(servedFolder));
    resources.ResInit();
    std::string loadedTexts;
    const OnBundleAsset appendText = [&](std::shared_ptr<Asset> asset, const BundleArgs&) {
        loadedTexts += AssetText(asset) + ", ";
    };
    StartOnRoot(resources.LoadEquipmentAsyc("Coat", "coat", "red", appendText, {})); // opens the bundle
    StartOnRoot(resources.LoadEquipmentAsyc("Coat", "coat", "red", appendText, {})); // uses the open bundle
    StartOnRoot(resources.ClearEquipmentAssetBundle());
    EXPECT_TRUE(Until([&] { return resources.EquipmentAB.empty(); }));
    EXPECT_EQ(loadedTexts, "a coat, a coat, ") << "both requests must be answered";
    resources.LoadAsset("flax", {}, appendText, false);
    EXPECT_TRUE(Until([&] { return loadedTexts.ends_with("oil, "); })) << loadedTexts;
}

TEST_F(BundlesTest, PreloadedBundlesIgnoreUpperAndLowerCase) {
    resources.PreloadBundle("Wood");
    ASSERT_TRUE(resources.preloadAB.contains("wood"));
    const auto bundle = resources.preloadAB["wood"];
    const auto ashAsset = bundle->Load("Assets/HotRes/ash");
    resources.UnloadPreloadAB("WOOD");
    EXPECT_FALSE(bundle->IsOpen());
    EXPECT_EQ(AssetText(ashAsset), "wood") << "loaded assets must stay";
    EXPECT_FALSE(resources.LoadAudio("wolf"));
}

} // namespace
