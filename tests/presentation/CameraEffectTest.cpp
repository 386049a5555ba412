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
    Ref<Camera> camera;
    CameraController& controller = CameraController::Instance();

    CameraEffectTest() {
        EXPECT_TRUE(Assets::Open("build/package") && AddPackage("build/proving"));
        Display::Open({.width = 128, .height = 64, .offscreen = true});
        camera = Create("Eye")->Add<Camera>();
        camera->clear = Clear::Solid;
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

    Picture DrawFrame() {
        runtime.Step();
        return Display::Current()->Read();
    }
    // Returns the brightest value among the pixels that are black without an effect.
    static int Brightest(const Picture& picture, const Picture& plainPicture) {
        int maxValue = 0;
        for (size_t i = 0; i < picture.rgba.size(); ++i)
            if (i % 4 < 3 && plainPicture.rgba[i] == 0) maxValue = std::max<int>(maxValue, picture.rgba[i]);
        return maxValue;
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
    DrawFrame();
    DrawFrame();
    const auto portraitTexture =
        std::dynamic_pointer_cast<RenderTexture>(canvas->OwnMaterial()->CurrentLook().texture.texture);
    ASSERT_TRUE(portraitTexture);
    const Picture portrait = portraitTexture->Read();
    EXPECT_EQ(portrait.At(portrait.width / 2, portrait.height / 2)[0], 255);
    EXPECT_FALSE(Find("tempCamera"));
}

TEST_F(CameraEffectTest, EachChangesThePictureWhileItPlays) {
    const Picture plainPicture = DrawFrame();
    ASSERT_EQ(plainPicture.At(64, 32)[0], 255);
    controller.Register(std::make_unique<RadiaBlur>());
    controller.Register(std::make_unique<GoisBulr>());
    controller.Register(std::make_unique<Bloom>());
    controller.Register(std::make_unique<WaterWave>());
    const auto gameCamera = camera->object->Add<GameCamera>();
    EXPECT_EQ(DrawFrame().rgba, plainPicture.rgba);

    const std::pair<PostProcessID, EffectArgs> kEffects[] = {
        {PostProcessID::RadiaBlur, {1.0f}},
        {PostProcessID::GoisBulr, {1.0f, 9.0f}},
        {PostProcessID::Bloom, {9.0f, 3.0f}},
        {PostProcessID::WaterWave, {}},
    };
    for (const auto& [effect, args] : kEffects) {
        controller.Play(effect, args, gameCamera);
        runtime.Run(0.7); // a blur builds up, and a wave needs time to spread
        EXPECT_GT(Brightest(DrawFrame(), plainPicture), 15) << ToText(effect);
        controller.Play(PostProcessID::Bloom, {}, gameCamera); // ignored, because another effect is playing
        EXPECT_EQ(controller.currentEffect->name, effect);
        controller.Stop();
        EXPECT_FALSE(gameCamera->Enabled());
        EXPECT_EQ(DrawFrame().rgba, plainPicture.rgba) << ToText(effect);
    }
}

TEST_F(CameraEffectTest, AFinishedEffectLetsTheNextPlayAndAMissingShaderChangesNothing) {
    const Picture plainPicture = DrawFrame();
    controller.Register(std::make_unique<Bloom>());
    controller.Register(std::make_unique<RadiaBlur>());
    controller.m_effDic[PostProcessID::RadiaBlur]->material = nullptr;
    const auto gameCamera = camera->object->Add<GameCamera>();
    controller.Play(PostProcessID::Bloom, {0.2f}, std::string("Eye"));
    runtime.Run(0.4);
    EXPECT_FALSE(controller.isPlaying);
    controller.Play(PostProcessID::RadiaBlur, {}, gameCamera);
    EXPECT_TRUE(controller.isPlaying);
    EXPECT_EQ(DrawFrame().rgba, plainPicture.rgba);
    controller.Stop();
}

TEST_F(CameraEffectTest, ScansHighlightThingsByTheirDistance) {
    const Picture plainPicture = DrawFrame();
    auto cardBrightness = [](const Picture& picture) { return int{picture.At(64, 32)[0]}; };
    Ref<MeshRenderer> card = FindFirst<MeshRenderer>();
    card->OwnMaterial()->SetTint({0.2f, 0.2f, 0.2f, 1});
    const int plainBrightness = cardBrightness(DrawFrame());
    auto scan = camera->object->Add<ScanEffect>();
    EXPECT_EQ(cardBrightness(DrawFrame()), plainBrightness);
    scan->PlayEffect();
    runtime.Run(0.22); // the scan has reached 11 metres
    EXPECT_GT(cardBrightness(DrawFrame()), plainBrightness);
    runtime.Run(3);
    EXPECT_EQ(cardBrightness(DrawFrame()), plainBrightness);

    auto depthScan = camera->object->Add<ScreenDepthScan>();
    depthScan->scanValue = 0.99f; // at 10 metres, like the card
    EXPECT_GT(cardBrightness(DrawFrame()), plainBrightness);
    depthScan->scanValue = 0.5f;
    EXPECT_EQ(cardBrightness(DrawFrame()), plainBrightness);
    EXPECT_FLOAT_EQ(ScreenDepthScan::ToShaderValue(0.85f), 0.15f);
    EXPECT_EQ(ScreenDepthScan::ToShaderValue(1), 1);
    EXPECT_FLOAT_EQ(ScreenDepthScan::ToShaderValue(0), 0.95f);
}

} // namespace
