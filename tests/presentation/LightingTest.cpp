// A ground in its three lights: each brings its own air, and whatever is only there at that hour.
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "game/presentation/light/ChangeSceneLighting.h"

using namespace game;

TEST(Lighting, EachHourHasItsGroupAndItsAir) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    auto scene = Assets::LoadScene("Assets/HotRes/Scene/Hunt/Hunt", true);
    while (scene->IsBusy()) runtime.Step();
    auto lighting = FindFirst<ChangeSceneLighting>();
    ASSERT_TRUE(lighting);

    const Ref<SceneObject> hours = Find("氛围开关");
    std::vector<Color> air;
    for (auto hour :
         {SceneAtmosphere::Dusk, SceneAtmosphere::Night, SceneAtmosphere::Morn, SceneAtmosphere::Dusk}) {
        lighting->ChangeLightMap(SceneName::Hunt, hour);
        for (int i = 0; i < 3; ++i) EXPECT_EQ(hours->Child(i)->ActiveSelf(), i == static_cast<int>(hour));
        air.push_back(Environment::Current()->fogNear);
    }
    EXPECT_NE(air[0], air[1]);
    EXPECT_NE(air[1], air[2]);
    EXPECT_EQ(air[0], air[3]);

    LogCapture log;
    lighting->ChangeLightMap(SceneName::Miami, SceneAtmosphere::Night); // has no configuration
    EXPECT_EQ(Environment::Current()->fogNear, air[3]);
    EXPECT_TRUE(hours->Child(1)->ActiveSelf());
    EXPECT_FALSE(lighting->currentScene);
}
