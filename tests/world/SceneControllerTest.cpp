#include "game/world/SceneController.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/spare/world/SceneLoad.h"
#include "game/ui/windows/UIController.h"
#include "tests/assets/Packed.h"
#include "tests/core/Root.h"

using namespace game;

namespace {

std::string LoadedScenes() {
    std::string names;
    for (const auto& scene : World::Current().Scenes()) names += scene->name + " ";
    return names;
}

TEST(Scenes, UnloadBeforeTheNextLoadsAndAFailedLoadUnfreezesTheWindows) {
    Packed package({{"Assets/HotRes/Scene/Hunt/Hunt.json", R"({"children": [{"name": "Valley"}]})"},
                    {"Assets/HotRes/Scene/Hunt02/Hunt02.json", R"({"children": [{"name": "Lake"}]})"}});
    Root::AddToScene();
    SceneController& scenes = SceneController::Instance();
    scenes.Init({});
    auto isFrozen = [] { return UIController::Instance().IsFreezeUI(); };
    auto isUnfrozen = [&] { return !isFrozen(); };

    scenes.Get(SceneName::Hunt).Load([] {});
    EXPECT_TRUE(isFrozen());
    ASSERT_TRUE(package.Frames(isUnfrozen));
    EXPECT_EQ(scenes.CurrentScene->name, SceneName::Hunt);
    EXPECT_TRUE(Find("Valley"));

    bool wereBothLoaded = false, isLoaded = false;
    scenes.Get(SceneName::Hunt02).Load([&] { isLoaded = true; });
    ASSERT_TRUE(package.Frames([&] {
        wereBothLoaded |= Find("Valley") && Find("Lake");
        return isUnfrozen();
    }));
    EXPECT_TRUE(isLoaded);
    EXPECT_FALSE(wereBothLoaded);
    EXPECT_EQ(LoadedScenes().find("Hunt "), std::string::npos) << LoadedScenes();

    // Unloaded while it loads, then unloaded and loaded in the same frame.
    GameScene& hunt = scenes.Get(SceneName::Hunt);
    hunt.Load([] { ADD_FAILURE(); });
    ASSERT_TRUE(package.Frames([] { return !Find("Lake"); }));
    hunt.UnLoad();
    ASSERT_TRUE(package.Frames(isUnfrozen));
    for (int i = 0; i < 20; ++i) package.runtime.Step();
    EXPECT_FALSE(Find("Valley"));
    int loadCount = 0;
    for (int i = 0; i < 2; ++i) {
        hunt.UnLoad();
        hunt.Load([&] { ++loadCount; });
        ASSERT_TRUE(package.Frames(isUnfrozen));
        EXPECT_EQ(scenes.CurrentScene, &hunt);
        EXPECT_TRUE(Find("Valley"));
        EXPECT_EQ(LoadedScenes().find("Hunt "), LoadedScenes().rfind("Hunt ")) << LoadedScenes();
    }
    EXPECT_EQ(loadCount, 2);

    game::SceneLoad sceneLoad(SceneName::Hunt02);
    sceneLoad.m_autoKill = true;
    sceneLoad.OnComplete([&] { ++loadCount; });
    for (int i = 0; i < 2; ++i) {
        scenes.Get(sceneLoad.Name).Load([&] { sceneLoad.Complete(); });
        ASSERT_TRUE(package.Frames(isUnfrozen));
    }
    EXPECT_EQ(loadCount, 3) << "it must be called only once";
    scenes.SetCurrentScene(SceneName::Hunt);
    EXPECT_EQ(scenes.CurrentScene, &hunt);
    scenes.SetCurrentScene(static_cast<SceneName>(-1));
    EXPECT_EQ(scenes.CurrentScene, &hunt);
    scenes.SetCurrentScene(sceneLoad.Name);

    LogCapture log;
    scenes.Get(SceneName::Miami).Load([] { ADD_FAILURE(); });
    ASSERT_TRUE(package.Frames(isUnfrozen));
    EXPECT_FALSE(scenes.CurrentScene);
    EXPECT_TRUE(log.Has("Miami"));
}

} // namespace
