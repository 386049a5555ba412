// Effects on a camera's picture. The camera sees a white card in front of a black background.
#include <gtest/gtest.h>

#include "engine/assets/AddPackage.h"
#include "engine/assets/Assets.h"
#include "engine/frame/Runtime.h"
#include "engine/render/Display.h"
#include "engine/render/models/MeshRenderer.h"
#include "game/core/FormatText.h"
#include "game/presentation/camera/CameraController.h"
#include "game/spare/presentation/ScanEffect.h"
#include "game/spare/world/ScreenShotUtil.h"
#include "tests/core/Root.h"

using namespace game;

namespace {

struct CameraEffectTest : testing::Test {
    Runtime runtime;
    Ref<Camera> eye;
    CameraController& effects = CameraController::Instance();

    CameraEffectTest() {
        EXPECT_TRUE(Assets::Open("build/package") && AddPackage("build/proving"));
        Display::Open({.width = 128, .height = 64, .offscreen = true});
        eye = Create("Eye")->Add<Camera>();
        eye->clear = Clear::Solid;
        auto mesh = std::make_shared<Mesh>();
        mesh->positions = {{-2, -2, 10}, {-2, 2, 10}, {2, 2, 10}, {2, -2, 10}};
        mesh->indices = {0, 1, 2, 0, 2, 3};
        mesh->UpdateBounds();
        auto card = Create("card")->Add<MeshRenderer>();
        card->mesh = mesh;
        card->SetMaterial(std::make_shared<Material>("Unlit"));
        Environment::Current()->fog = Fog::None;
    }
    ~CameraEffectTest() override { Display::Close(); }

    Picture Draw() {
        runtime.Step();
        return Display::Current()->Read();
    }
    // Returns the brightest value among the pixels that are black without an effect.
    static int Brightest(const Picture& picture, const Picture& plain) {
        int most = 0;
        for (size_t i = 0; i < picture.rgba.size(); ++i)
            if (i % 4 < 3 && plain.rgba[i] == 0) most = std::max<int>(most, picture.rgba[i]);
        return most;
    }
};

TEST_F(CameraEffectTest, APortraitShowsWhatIsInFrontOfTheCamera) {
    Root::AddToScene();
    const Ref<SceneObject> card = Find("card"), frame = Create("frame");
    card->Get<MeshRenderer>()->OwnMaterial()->doubleSided = true;
    const auto canvas = frame->Add<MeshRenderer>();
    canvas->SetMaterial(std::make_shared<Material>("Unlit"));
    const Ref<SceneObject> deer = Create("deer");
    deer->transform->SetPosition({0, 0, 10});
    ScreenShotUtil::BeginSS(deer->transform, frame);
    Draw();
    Draw();
    const auto picture =
        std::dynamic_pointer_cast<RenderTexture>(canvas->OwnMaterial()->CurrentLook().texture.texture);
    ASSERT_TRUE(picture);
    const Picture seen = picture->Read();
    EXPECT_EQ(seen.At(seen.width / 2, seen.height / 2)[0], 255);
    EXPECT_FALSE(Find("tempCamera"));
}

TEST_F(CameraEffectTest, EachChangesThePictureWhileItPlays) {
    const Picture plain = Draw();
    ASSERT_EQ(plain.At(64, 32)[0], 255);
    effects.Register(std::make_unique<RadiaBlur>());
    effects.Register(std::make_unique<GoisBulr>());
    effects.Register(std::make_unique<Bloom>());
    effects.Register(std::make_unique<WaterWave>());
    const auto camera = eye->object->Add<GameCamera>();
    EXPECT_EQ(Draw().rgba, plain.rgba);

    const std::pair<PostProcessID, EffectArgs> kEffects[] = {
        {PostProcessID::RadiaBlur, {1.0f}},
        {PostProcessID::GoisBulr, {1.0f, 9.0f}},
        {PostProcessID::Bloom, {9.0f, 3.0f}},
        {PostProcessID::WaterWave, {}},
    };
    for (const auto& [effect, args] : kEffects) {
        effects.Play(effect, args, camera);
        runtime.Run(0.7); // a blur builds up, and a wave needs time to spread
        EXPECT_GT(Brightest(Draw(), plain), 15) << ToText(effect);
        effects.Play(PostProcessID::Bloom, {}, camera); // ignored, because another effect is playing
        EXPECT_EQ(effects.currentEffect->name, effect);
        effects.Stop();
        EXPECT_FALSE(camera->Enabled());
        EXPECT_EQ(Draw().rgba, plain.rgba) << ToText(effect);
    }
}

TEST_F(CameraEffectTest, AFinishedEffectLetsTheNextPlayAndAMissingShaderChangesNothing) {
    const Picture plain = Draw();
    effects.Register(std::make_unique<Bloom>());
    effects.Register(std::make_unique<RadiaBlur>());
    effects.m_effDic[PostProcessID::RadiaBlur]->material = nullptr;
    const auto camera = eye->object->Add<GameCamera>();
    effects.Play(PostProcessID::Bloom, {0.2f}, std::string("Eye"));
    runtime.Run(0.4);
    EXPECT_FALSE(effects.isPlaying);
    effects.Play(PostProcessID::RadiaBlur, {}, camera);
    EXPECT_TRUE(effects.isPlaying);
    EXPECT_EQ(Draw().rgba, plain.rgba);
    effects.Stop();
}

TEST_F(CameraEffectTest, ScansHighlightThingsByTheirDistance) {
    const Picture plain = Draw();
    auto near = [](const Picture& picture) { return int{picture.At(64, 32)[0]}; };
    Ref<MeshRenderer> card = FindFirst<MeshRenderer>();
    card->OwnMaterial()->SetTint({0.2f, 0.2f, 0.2f, 1});
    const int rest = near(Draw());
    auto scan = eye->object->Add<ScanEffect>();
    EXPECT_EQ(near(Draw()), rest);
    scan->PlayEffect();
    runtime.Run(0.22); // the scan has reached 11 metres
    EXPECT_GT(near(Draw()), rest);
    runtime.Run(3);
    EXPECT_EQ(near(Draw()), rest);

    auto depth = eye->object->Add<ScreenDepthScan>();
    depth->scanValue = 0.99f; // at 10 metres, like the card
    EXPECT_GT(near(Draw()), rest);
    depth->scanValue = 0.5f;
    EXPECT_EQ(near(Draw()), rest);
    EXPECT_FLOAT_EQ(ScreenDepthScan::ValueOf(0.85f), 0.15f);
    EXPECT_EQ(ScreenDepthScan::ValueOf(1), 1);
    EXPECT_FLOAT_EQ(ScreenDepthScan::ValueOf(0), 0.95f);
}

} // namespace
