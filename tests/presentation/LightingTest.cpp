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

    const Ref<SceneObject> atmosphereGroups = Find("氛围开关");
    std::vector<Color> fogColors;
    for (auto atmosphere : {SceneAtmosphere::Dusk, SceneAtmosphere::Night, SceneAtmosphere::Morn,
                            SceneAtmosphere::Dusk, SceneAtmosphere::Rain, SceneAtmosphere::Noon}) {
        lighting->ChangeLightMap(SceneName::Hunt, atmosphere);
        for (int i = 0; i < atmosphereGroups->ChildCount(); ++i)
            EXPECT_EQ(atmosphereGroups->Child(i)->ActiveSelf(), i == static_cast<int>(atmosphere));
        EXPECT_EQ(!atmosphereGroups->AllBelow<Precipitation>().empty(), atmosphere == SceneAtmosphere::Rain);
        fogColors.push_back(Environment::Current()->fogNear);
    }
    EXPECT_NE(fogColors[0], fogColors[1]);
    EXPECT_NE(fogColors[1], fogColors[2]);
    EXPECT_EQ(fogColors[0], fogColors[3]);
    EXPECT_NE(fogColors[4], fogColors[5]);

    LogCapture log;
    lighting->ChangeLightMap(SceneName::Miami, SceneAtmosphere::Night); // has no configuration
    EXPECT_EQ(Environment::Current()->fogNear, fogColors.back());
    EXPECT_TRUE(atmosphereGroups->Child(3)->ActiveSelf());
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

    std::shared_ptr<Texture> oldLightMap;
    const struct {
        SceneAtmosphere atmosphere;
        bool areWindowsLit, areLampsShown, isCloudy;
    } kHours[] = {{SceneAtmosphere::Morn, false, false, true},
                  {SceneAtmosphere::Dusk, true, false, true},
                  {SceneAtmosphere::Night, true, true, false}};
    for (const auto& [atmosphere, areWindowsLit, areLampsShown, isCloudy] : kHours) {
        lighting->ChangeLightMap(SceneName::NewYork, atmosphere);
        for (int i = 0; i < 4; ++i) runtime.Step();
        EXPECT_EQ(wall->lightMap, 0);
        ASSERT_EQ(LightMaps().size(), 1u);
        const auto lightMap = LightMaps()[0].color;
        EXPECT_TRUE(lightMap && lightMap != oldLightMap);
        oldLightMap = lightMap;
        EXPECT_EQ(windows->SharedMaterial()->Float("_Emmision_Toggle"), areWindowsLit);
        EXPECT_EQ(yard->Child("NewYork_dengdai")->ActiveSelf(), areLampsShown);
        EXPECT_EQ(clouds->ActiveSelf(), isCloudy);
    }

    // Recording the scene's light gives the configuration that lit it.
    const SceneInfo recordedInfo = SceneLightConfig::GetSceneLightData(*lighting->currentScene);
    EXPECT_EQ(recordedInfo.Atmosphere, SceneAtmosphere::Night);
    const auto litObjectCount = std::ranges::count_if(
        recordedInfo.MeshRendererLightmaps, [](const auto& each) { return each.lightmapIndex == 0; });
    EXPECT_EQ(litObjectCount, std::ssize(lighting->currentScene->MeshRendererLightmaps));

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
    const Ref<ChangeLightmap> lightmapSwitch = Create("light")->Add<ChangeLightmap>();
    EXPECT_FALSE(lightmapSwitch->lightingScenariosData); // its initial folder doesn't exist
    LogCapture log;
    ASSERT_TRUE(lightmapSwitch->LoadByName("Yard", E_LightMapType::Night));
    EXPECT_EQ(LightMaps().size(), 2u);
    EXPECT_EQ(wall->lightMap, 1);
    EXPECT_EQ(wall->lightMapPlace, Vector4(0.5f, 0.5f, 0.25f, 0));
    EXPECT_EQ(Environment::Current()->fog, Fog::Exponential);
    EXPECT_FALSE(lamp->ActiveSelf());
    EXPECT_FALSE(lightmapSwitch->LoadByName("Yard", E_LightMapType::Day));

    const Ref<SceneObject> duplicate = Create("another");
    duplicate->Add<ChangeLightmap>();
    package.runtime.Step();
    EXPECT_FALSE(duplicate);
}
