#include "game/world/SceneController.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/spare/world/SceneLoad.h"
#include "game/ui/windows/UIController.h"
#include "tests/assets/Packed.h"
#include "tests/core/Root.h"

using namespace game;

namespace {

std::string Loaded() {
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
    auto frozen = [] { return UIController::Instance().IsFreezeUI(); };
    auto thawed = [&] { return !frozen(); };

    scenes.Get(SceneName::Hunt).Load([] {});
    EXPECT_TRUE(frozen());
    ASSERT_TRUE(package.Frames(thawed));
    EXPECT_EQ(scenes.CurrentScene->name, SceneName::Hunt);
    EXPECT_TRUE(Find("Valley"));

    bool together = false, arrived = false;
    scenes.Get(SceneName::Hunt02).Load([&] { arrived = true; });
    ASSERT_TRUE(package.Frames([&] {
        together |= Find("Valley") && Find("Lake");
        return thawed();
    }));
    EXPECT_TRUE(arrived);
    EXPECT_FALSE(together);
    EXPECT_EQ(Loaded().find("Hunt "), std::string::npos) << Loaded();

    // Unloaded while it loads, then unloaded and loaded in the same frame.
    GameScene& hunt = scenes.Get(SceneName::Hunt);
    hunt.Load([] { ADD_FAILURE(); });
    ASSERT_TRUE(package.Frames([] { return !Find("Lake"); }));
    hunt.UnLoad();
    ASSERT_TRUE(package.Frames(thawed));
    for (int i = 0; i < 20; ++i) package.runtime.Step();
    EXPECT_FALSE(Find("Valley"));
    int loads = 0;
    for (int i = 0; i < 2; ++i) {
        hunt.UnLoad();
        hunt.Load([&] { ++loads; });
        ASSERT_TRUE(package.Frames(thawed));
        EXPECT_EQ(scenes.CurrentScene, &hunt);
        EXPECT_TRUE(Find("Valley"));
        EXPECT_EQ(Loaded().find("Hunt "), Loaded().rfind("Hunt ")) << Loaded();
    }
    EXPECT_EQ(loads, 2);

    game::SceneLoad record(SceneName::Hunt02);
    record.m_autoKill = true;
    record.OnComplete([&] { ++loads; });
    for (int i = 0; i < 2; ++i) {
        scenes.Get(record.Name).Load([&] { record.Complete(); });
        ASSERT_TRUE(package.Frames(thawed));
    }
    EXPECT_EQ(loads, 3) << "it must be called only once";
    scenes.SetCurrentScene(SceneName::Hunt);
    EXPECT_EQ(scenes.CurrentScene, &hunt);
    scenes.SetCurrentScene(static_cast<SceneName>(-1));
    EXPECT_EQ(scenes.CurrentScene, &hunt);
    scenes.SetCurrentScene(record.Name);

    LogCapture log;
    scenes.Get(SceneName::Miami).Load([] { ADD_FAILURE(); });
    ASSERT_TRUE(package.Frames(thawed));
    EXPECT_FALSE(scenes.CurrentScene);
    EXPECT_TRUE(log.Has("Miami"));
}

} // namespace
