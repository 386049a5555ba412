// A ground at different hours: each has its own fog and its own objects.
#include <algorithm>

#include <gtest/gtest.h>

#include "engine/assets/AddPackage.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/render/effects/Precipitation.h"
#include "engine/render/light/LightMaps.h"
#include "engine/render/models/MeshRenderer.h"
#include "game/presentation/light/ChangeSceneLighting.h"
#include "game/presentation/light/SceneSunObjCtrl.h"
#include "game/presentation/light/SkyCloud.h"
#include "game/spare/presentation/ChangeLightmap.h"
#include "tests/assets/Packed.h"

using namespace game;

TEST(Lighting, EachTimeOfDayHasItsObjectsAndFog) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    auto scene = Assets::LoadScene("Assets/HotRes/Scene/Hunt/Hunt", true);
    while (scene->IsBusy()) runtime.Step();
    auto lighting = FindFirst<ChangeSceneLighting>();
    ASSERT_TRUE(lighting);

    const Ref<SceneObject> hours = Find("氛围开关");
    std::vector<Color> air;
    for (auto hour : {SceneAtmosphere::Dusk, SceneAtmosphere::Night, SceneAtmosphere::Morn,
                      SceneAtmosphere::Dusk, SceneAtmosphere::Rain, SceneAtmosphere::Noon}) {
        lighting->ChangeLightMap(SceneName::Hunt, hour);
        for (int i = 0; i < hours->ChildCount(); ++i)
            EXPECT_EQ(hours->Child(i)->ActiveSelf(), i == static_cast<int>(hour));
        EXPECT_EQ(!hours->AllBelow<Precipitation>().empty(), hour == SceneAtmosphere::Rain);
        air.push_back(Environment::Current()->fogNear);
    }
    EXPECT_NE(air[0], air[1]);
    EXPECT_NE(air[1], air[2]);
    EXPECT_EQ(air[0], air[3]);
    EXPECT_NE(air[4], air[5]);

    LogCapture log;
    lighting->ChangeLightMap(SceneName::Miami, SceneAtmosphere::Night); // has no configuration
    EXPECT_EQ(Environment::Current()->fogNear, air.back());
    EXPECT_TRUE(hours->Child(3)->ActiveSelf());
    EXPECT_FALSE(lighting->currentScene);
}

TEST(Lighting, TheYardHasBakedLightLampsAndASun) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package") && AddPackage("build/proving"));
    auto scene = Assets::LoadScene("Assets/HotRes/Scene/NewYork/NewYork", true);
    while (scene->IsBusy()) runtime.Step();
    const Ref<SceneObject> yard = Find("model/Yard"), clouds = Find("Clouds");
    const auto lighting = FindFirst<ChangeSceneLighting>();
    ASSERT_TRUE(yard && clouds && lighting);
    const auto wall = yard->Child("walls")->Get<MeshRenderer>();
    const auto windows = yard->Child("NY_PD_D")->Get<MeshRenderer>();
    EXPECT_EQ(wall->lightMap, -1);

    std::shared_ptr<Texture> before;
    const struct {
        SceneAtmosphere hour;
        bool lamps, chains, cloudy;
    } kHours[] = {{SceneAtmosphere::Morn, false, false, true},
                  {SceneAtmosphere::Dusk, true, false, true},
                  {SceneAtmosphere::Night, true, true, false}};
    for (const auto& [hour, lamps, chains, cloudy] : kHours) {
        lighting->ChangeLightMap(SceneName::NewYork, hour);
        for (int i = 0; i < 4; ++i) runtime.Step();
        EXPECT_EQ(wall->lightMap, 0);
        ASSERT_EQ(LightMaps().size(), 1u);
        const auto map = LightMaps()[0].color;
        EXPECT_TRUE(map && map != before);
        before = map;
        EXPECT_EQ(windows->SharedMaterial()->Float("_Emmision_Toggle"), lamps);
        EXPECT_EQ(yard->Child("NewYork_dengdai")->ActiveSelf(), chains);
        EXPECT_EQ(clouds->ActiveSelf(), cloudy);
    }

    // Recording the scene's light gives the configuration that lit it.
    const SceneInfo kept = SceneLightConfig::GetSceneLightData(*lighting->currentScene);
    EXPECT_EQ(kept.Atmosphere, SceneAtmosphere::Night);
    const auto lit = std::ranges::count_if(kept.MeshRendererLightmaps,
                                           [](const auto& each) { return each.lightmapIndex == 0; });
    EXPECT_EQ(lit, std::ssize(lighting->currentScene->MeshRendererLightmaps));

    const auto weather = FindFirst<WeatherSystem>();
    ASSERT_TRUE(weather);
    const Ref<SceneObject> rain = weather->object->Child("Rain01");
    EXPECT_FALSE(rain->ActiveSelf());
    weather->ShowWeather(Weather::Rain01);
    EXPECT_TRUE(rain->ActiveSelf());

    // The level doesn't mention the sun.
    SceneSunObjCtrl::Show(SceneName::NewYork, SceneAtmosphere::Dusk, "scene");
    EXPECT_FALSE(FindFirst<SceneSunObjCtrl>(true));
    SceneSunObjCtrl::Show(SceneName::NewYork, SceneAtmosphere::Dusk, "10_20_300");
    const auto sun = FindFirst<SceneSunObjCtrl>(true);
    ASSERT_TRUE(sun);
    EXPECT_EQ(sun->transform->LocalPosition(), Vector3(10, 20, 300));
    EXPECT_TRUE(sun->NewYorkDusk->ActiveSelf() && !sun->NewYorkDay->ActiveSelf());
    SceneSunObjCtrl::Show(SceneName::NewYork, SceneAtmosphere::Dusk, "0_0_0");
    EXPECT_FALSE(sun->NewYorkDusk->ActiveSelf());
}

TEST(Lighting, AScenarioSkipsMissingObjects) {
    Packed package({{"Assets/HotRes/lightmaps/yard_night/mapconfig.txt", R"({
        "lightmaps": [{}, {}], "lightmapsNames": ["none"], "lightmapsMode": 0,
        "lightObjInfos": [{"rendererPath": "nowhere"}, {"rendererPath": 7},
                          {"rendererPath": "wall", "lightmapIndex": 1, "lightmapOffsetScale": {"x": 0.5, "y": 0.5, "z": 0.25, "w": 0}}],
        "fog": {"Enable": true, "Mode": 2, "Density": 0.5}, "nodeInfoParentName": "lamps",
        "nodeInfos": [{"NodePath": "gone", "Active": true}, {"NodePath": "one", "Active": false}]})"}});
    const auto wall = Create("wall")->Add<MeshRenderer>();
    const Ref<SceneObject> lamp = Create("one", Create("lamps"));
    const Ref<ChangeLightmap> light = Create("light")->Add<ChangeLightmap>();
    EXPECT_FALSE(light->lightingScenariosData); // its initial folder doesn't exist
    LogCapture log;
    ASSERT_TRUE(light->LoadByName("Yard", E_LightMapType::Night));
    EXPECT_EQ(LightMaps().size(), 2u);
    EXPECT_EQ(wall->lightMap, 1);
    EXPECT_EQ(wall->lightMapPlace, Vector4(0.5f, 0.5f, 0.25f, 0));
    EXPECT_EQ(Environment::Current()->fog, Fog::Exponential);
    EXPECT_FALSE(lamp->ActiveSelf());
    EXPECT_FALSE(light->LoadByName("Yard", E_LightMapType::Day));

    const Ref<SceneObject> second = Create("another");
    second->Add<ChangeLightmap>();
    package.runtime.Step();
    EXPECT_FALSE(second);
}
