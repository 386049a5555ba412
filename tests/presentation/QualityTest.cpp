// The water and ice of a ground follow the device's quality, also if the ground is loaded after a change.
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/assets/ObjectTree.h"
#include "engine/frame/Runtime.h"
#include "engine/input/Motion.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/scene/World.h"
#include "game/presentation/ground/HuntGameQualitySwitch.h"
#include "game/spare/core/DeviceInfo.h"
#include "game/spare/core/DeviceSwitches.h"
#include "tests/core/Root.h"

using namespace game;

TEST(Quality, WaterAndIceFollowTheLevel) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    auto loadGround = [&](const char* groundName) {
        auto tree = Assets::Load<ObjectTree>(std::string("Assets/HotRes/Scene/Menu/") + groundName);
        Ref<SceneObject> ground = Instantiate(tree->Original());
        runtime.Step();
        return ground;
    };
    auto describeWater = [](const Ref<SceneObject>& ground) {
        auto water = ground->Child("Land/land/water")->Get<MeshRenderer>();
        return water->SharedMaterial()->name +
               (ground->Child("Land/mirror")->ActiveSelf() ? " with land below" : "");
    };
    Device::SetQuality(Quality::Low);
    const Ref<SceneObject> lake = loadGround("ground_2");
    EXPECT_EQ(describeWater(lake), "shui_low");
    const struct {
        Quality quality;
        const char *expectedWater, *expectedIce;
    } kCases[] = {{Quality::High, "shui with land below", "bing_high with land below"},
                  {Quality::VeryHigh, "shui_high with land below", "bing_high with land below"},
                  {Quality::Low, "shui_low", "bing_low"},
                  {Quality::Medium, "shui with land below", "bing_high with land below"}};
    for (const auto& [quality, expectedWater, expectedIce] : kCases) {
        Device::SetQuality(quality);
        EXPECT_EQ(describeWater(lake), expectedWater);
        const Ref<SceneObject> snowfield = loadGround("ground_3");
        EXPECT_EQ(describeWater(snowfield), expectedIce);
        Destroy(snowfield);
    }
    Device::SetQuality(Quality::Unknow);
    EXPECT_EQ(describeWater(lake), "shui with land below");
}

TEST(Quality, TheGyroscopeIsSmoothed) {
    Runtime runtime;
    Root::AddToScene();
    Motion::Feed({30, -60, 0});
    DeviceInfo& device = DeviceInfo::Instance();
    device.ChangeGyroscopeInertia(0.5f);
    device.ChangeGyroscopeActive(true);
    runtime.Run(0.2);
    const Vector2 tilt = device.gyroscope.temp;
    EXPECT_TRUE(tilt.x < -1 && tilt.x > -5) << tilt.x;
    runtime.Run(4);
    EXPECT_NEAR(device.gyroscope.temp.x, -6, 0.1f);
    EXPECT_NEAR(device.gyroscope.temp.y, 3, 0.1f);
    device.ChangeGyroscopeValue(1);
    device.ChangeGyroscopeActive(false);
    runtime.Run(1);
    EXPECT_NEAR(device.gyroscope.temp.x, -6, 0.1f) << "the gyroscope is off";
    Motion::Feed(Vector3(0));
}

TEST(Quality, PerformanceMetersDetectASlowDevice) {
    Runtime runtime;
    Root::AddToScene();
    FPS meter;
    for (int i = 0; i < 4 * 60; ++i) {
        EXPECT_FALSE(meter.IsReachRandom() && i < 2 * 60);
        runtime.Step();
    }
    EXPECT_TRUE(meter.IsReachRandom());

    auto createMeter = [](bool isShown) {
        auto meterObject = Create("fps");
        meterObject->SetActive(false);
        meterObject->Add<FpsShow>()->mIsShow = isShown;
        meterObject->SetActive(true);
        return meterObject;
    };
    const Ref<SceneObject> hiddenMeter = createMeter(false), shownMeter = createMeter(true),
                           secondMeter = createMeter(true);
    runtime.Run(2.1);
    EXPECT_TRUE(!hiddenMeter && shownMeter && !secondMeter);
    EXPECT_GT(FpsShow::mLastFps, 30);
}
