#include <fstream>
#include <numeric>
#include <set>
#include <sstream>

#include <gtest/gtest.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Extras.h"
#include "engine/render/Painter.h"
#include "engine/render/effects/Decal.h"
#include "engine/render/effects/ParticleSystem.h"
#include "engine/render/land/StillWater.h"
#include "engine/render/land/WaterRings.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/render/models/Model.h"
#include "engine/render/models/PackedModel.h"
#include "engine/services/Hardware.h"
#include "engine/services/Screen.h"
#include "tests/assets/Packed.h"
#include "tests/render/Kept.h"

using namespace engine;

namespace {

struct RenderTest : testing::Test {
    Runtime runtime;
    Ref<Camera> camera;

    RenderTest() {
        Display::Open({.width = 320, .height = 160, .offscreen = true});
        camera = Create("Eye")->Add<Camera>();
    }
    ~RenderTest() override { Display::Close(); }

    Picture Draw() {
        runtime.Step();
        return Display::Current()->Read();
    }

    // A square of one colour that faces a camera at the origin.
    static Ref<MeshRenderer> AddCard(Vector3 position, float halfSize, const char* color) {
        auto mesh = std::make_shared<Mesh>();
        mesh->positions = {{-halfSize, -halfSize, 0},
                           {-halfSize, halfSize, 0},
                           {halfSize, halfSize, 0},
                           {halfSize, -halfSize, 0}};
        mesh->normals.assign(4, {0, 0, -1});
        mesh->uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        mesh->indices = {0, 1, 2, 0, 2, 3};
        mesh->UpdateBounds();
        auto card = Create("card")->Add<MeshRenderer>();
        card->mesh = mesh;
        card->transform->SetPosition(position);
        auto material = std::make_shared<Material>("Unlit");
        Color tint;
        ParseColor(color, tint);
        material->SetTint(tint);
        card->SetMaterial(material);
        return card;
    }
};

std::string ColorAt(const Picture& picture, int x, int y) {
    char text[8];
    const uint8_t* pixel = picture.At(x, y);
    std::snprintf(text, sizeof(text), "%02X%02X%02X", pixel[0], pixel[1], pixel[2]);
    return text;
}

} // namespace

TEST_F(RenderTest, AMeadowAtDusk) {
    auto model = Model::ReadFile("tests/render/Meadow.glb");
    auto meadow = Instantiate(model->Original());
    EXPECT_FALSE(Environment::Current()->Use(meadow, "noon"));
    ASSERT_TRUE(Environment::Current()->Use(meadow, "dusk"));
    ASSERT_TRUE(meadow->Child("pine"));
    EXPECT_EQ(meadow->Child("pine")->Get<InstancedMeshRenderer>()->instances->placements.size(), 24u);
    camera->transform->SetPosition({0, 1.7f, 0});
    ExpectAsKept(Draw(), "meadow");
    Display::Close(); // the graphics card loses all meshes
    Display::Open({.width = 320, .height = 160, .offscreen = true});
    ExpectAsKept(Draw(), "meadow");
}

TEST_F(RenderTest, AnAnimalInMidStep) {
    auto model = Model::ReadFile("tests/render/Hound.glb");
    auto hound = Instantiate(model->Original());
    EXPECT_FLOAT_EQ(hound->Child("Rig")->Get<Extras>()->Number("walk_speed"), 0.7f);
    auto player = hound->Get<ClipPlayer>();
    player->Play("Walk")->time = 0.5f;
    player->Apply();
    Environment::Current()->fog = Fog::None;
    camera->transform->SetPosition({2.4f, 1.6f, 2.6f});
    camera->transform->LookAt({0, 0.75f, 0.1f});
    camera->fieldOfView = 35;
    Time::scale = 0;
    ExpectAsKept(Draw(), "hound");

    // The animal is darker where there is less ambient light.
    auto brightness = [](const Picture& picture) {
        return std::accumulate(picture.rgba.begin(), picture.rgba.end(), int64_t{0});
    };
    int64_t openBrightness = brightness(Draw());
    Environment::Current()->probes = std::make_shared<LightProbes>();
    Environment::Current()->probes->probes = {{{0, 1, 0}, {0.2f, 0.2f, 0.2f, 1}}, {{0, 1, 50}, {}}};
    EXPECT_LT(brightness(Draw()), openBrightness * 99 / 100);

    // A decal stays at its place on the animal when the animal moves.
    auto redMaterial = std::make_shared<Material>("Unlit");
    redMaterial->SetTint({1, 0, 0, 1});
    DecalBox box{{1, 0.9f, 0.1f}, LookRotation({-1, 0, 0}), 0.05f, 1.5f, 0, 0};
    auto body = hound->FirstBelow<SkinnedMeshRenderer>();
    ASSERT_TRUE(StickDecal(*body, box, redMaterial));
    hound->transform->SetPosition({0, 0.2f, 0});
    Vector3 decalPoint = camera->WorldToScreen({0.22f, 1.1f, 0.1f});
    EXPECT_EQ(ColorAt(Draw(), static_cast<int>(decalPoint.x), static_cast<int>(decalPoint.y)), "FF0000");
}

TEST_F(RenderTest, AnOrganIsSeenThroughTheSkinButNotThroughABoulder) {
    Instantiate(Model::ReadFile("tests/render/Hound.glb")->Original());
    Environment::Current()->fog = Fog::None;
    camera->transform->SetPosition({3, 0.8f, 0.1f});
    camera->transform->LookAt({0, 0.8f, 0.1f});
    camera->fieldOfView = 35;
    auto addTurnedCard = [](float x, float halfSize, const char* color) {
        auto card = AddCard({x, 0.8f, 0.1f}, halfSize, color);
        card->transform->SetRotation(LookRotation({-1, 0, 0}));
        card->OwnMaterial()->doubleSided = true;
        return card;
    };
    auto organ = addTurnedCard(0, 0.05f, "#FF0000");
    organ->OwnMaterial()->SetShader("Ghost");
    organ->OwnMaterial()->SetFloat("_Alpha", 1);
    EXPECT_EQ(ColorAt(Draw(), 160, 80), "FF0000");
    addTurnedCard(1, 0.5f, "#808080");
    EXPECT_EQ(ColorAt(Draw(), 160, 80), "808080");
}

TEST_F(RenderTest, WaterReflectsAnimalsAndDrawsRingsAroundThoseThatWade) {
    auto pond = Create("water")->Add<MeshRenderer>();
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-4, 0, -4}, {-4, 0, 4}, {4, 0, 4}, {4, 0, -4}};
    mesh->indices = {0, 1, 2, 0, 2, 3};
    mesh->UpdateBounds();
    pond->mesh = mesh;
    auto waterMaterial = std::make_shared<Material>("Unlit");
    waterMaterial->SetTint({1, 1, 1, 0.01f});
    pond->SetMaterial(waterMaterial);
    auto rings = pond->object->Add<WaterRings>();
    auto reflections = pond->object->Add<StillWater>();
    auto hound = Instantiate(Model::ReadFile("tests/render/Hound.glb")->Original());
    camera->transform->SetPosition({0, 1.5f, -6});
    camera->clear = Clear::Solid;

    auto trianglesWith = [&](Vector3 position, bool isReflecting) {
        hound->transform->SetPosition(position);
        reflections->SetEnabled(isReflecting);
        Draw();
        return Painter::Current().LastFrame().triangles;
    };
    const int unreflectedTriangles = trianglesWith({0, 0, 5}, false);
    const Picture unreflectedPicture = Draw();
    EXPECT_GT(trianglesWith({0, 0, 5}, true), unreflectedTriangles);
    const Picture reflectedPicture = Draw();
    // The reflection begins at the animal's feet, so all changes are below them.
    int changesAbove = 0, changesBelow = 0;
    for (int y = 0; y < reflectedPicture.height; ++y)
        for (int x = 0; x < reflectedPicture.width; ++x)
            if (ColorAt(reflectedPicture, x, y) != ColorAt(unreflectedPicture, x, y))
                ++(y < 62 ? changesBelow : changesAbove);
    EXPECT_EQ(changesAbove, 0);
    EXPECT_GT(changesBelow, 50);
    EXPECT_EQ(trianglesWith({0, 0, 30}, true), unreflectedTriangles) << "too far behind the water";
    waterMaterial->SetShader("Water"); // as on weak devices, where it doesn't reflect the land
    waterMaterial->SetFloat("_Waves", 0);
    EXPECT_EQ(trianglesWith({0, 0, 5}, true), unreflectedTriangles);
    EXPECT_GT(trianglesWith({0, 0.1f, 3}, true), unreflectedTriangles);
    EXPECT_EQ(trianglesWith({0, 2.5f, 3}, true), unreflectedTriangles)
        << "an animal on a rock isn't reflected";
    waterMaterial->SetShader("Unlit");
    EXPECT_EQ(rings->Count(), 0);

    trianglesWith({0, -0.3f, 0}, true);
    runtime.Run(0.2);
    EXPECT_EQ(rings->Count(), 1);
    hound->transform->SetPosition({2, -0.3f, 0});
    runtime.Run(0.1);
    EXPECT_EQ(rings->Count(), 2);
    hound->transform->SetPosition({8, 0, 0});
    runtime.Run(4);
    EXPECT_EQ(rings->Count(), 0);
}

TEST_F(RenderTest, WaterDoesNotGlitterWhenCloudsHideTheSun) {
    auto pond = AddCard({0, 0, 10}, 10, "#8090A0");
    pond->transform->SetEulerAngles({90, 0, 0});
    camera->transform->SetPosition({0, 2, 0});
    const auto drawWith = [&](float waves) {
        auto waterMaterial = std::make_shared<Material>("Water");
        waterMaterial->SetFloat("_Waves", waves);
        pond->SetMaterial(waterMaterial);
        Time::scale = 0;
        return Draw().rgba;
    };
    const auto ripplingPicture = drawWith(1);
    EXPECT_TRUE(drawWith(2) == ripplingPicture);
    Environment::Current()->paintedSky.glow = {1, 1, 0.9f};
    EXPECT_FALSE(drawWith(2) == ripplingPicture);
}

TEST_F(RenderTest, CamerasDrawOverEachOtherByDepthAndLayer) {
    camera->clear = Clear::Solid;
    auto nearCard = AddCard({0, 0, 5}, 1, "#00FF00");
    auto farCard = AddCard({0, 0, 20}, 1.5f, "#0000FF"); // behind the green one, yet drawn over it
    farCard->object->layer = 3;
    camera->layerMask = ~(1u << 3);
    auto secondCamera = Create("Second")->Add<Camera>();
    secondCamera->depth = 1;
    secondCamera->clear = Clear::Depth;
    secondCamera->layerMask = 1u << 3;
    int timesDrawn = 0;
    secondCamera->onDrawn.Add([&timesDrawn](Camera&) { ++timesDrawn; });

    Picture picture = Draw();
    EXPECT_EQ(ColorAt(picture, 160, 80), "0000FF");
    EXPECT_EQ(ColorAt(picture, 160 + 20, 80), "00FF00");
    EXPECT_EQ(ColorAt(picture, 10, 10), "000000");
    EXPECT_EQ(timesDrawn, 1);

    // Smooth edges in the first camera's picture don't change what the second camera draws over it.
    nearCard->transform->SetEulerAngles({0, 0, 10});
    camera->samples = 4;
    picture = Draw();
    EXPECT_EQ(ColorAt(picture, 160, 80), "0000FF");
    EXPECT_EQ(ColorAt(picture, 160 + 20, 80), "00FF00");
    int mixedPixels = 0;
    for (int x = 0; x < 320; ++x) mixedPixels += picture.At(x, 100)[1] % 255 != 0;
    EXPECT_GT(mixedPixels, 0);
    camera->samples = 0;

    Ray ray = camera->ScreenRay({250, 130});
    Vector3 screenPoint = camera->WorldToScreen(ray.At(30));
    EXPECT_NEAR(glm::distance(Vector2(screenPoint), Vector2(250, 130)), 0, 0.01f);
}

TEST_F(RenderTest, ACoarseMeshIsSeenFromAfarButNotThroughAScope) {
    auto fineMesh = AddCard({0, 0, 5}, 2, "#00FF00"), coarseMesh = AddCard({0, 0, 5}, 2, "#0000FF");
    fineMesh->seenUpTo = coarseMesh->seenFrom = 10;
    EXPECT_EQ(ColorAt(Draw(), 160, 80), "00FF00");
    for (const auto& card : {fineMesh, coarseMesh}) card->transform->SetPosition({0, 0, 30});
    EXPECT_EQ(ColorAt(Draw(), 160, 80), "0000FF");
    camera->fieldOfView = 10;
    EXPECT_EQ(ColorAt(Draw(), 160, 80), "00FF00");
}

TEST_F(RenderTest, AScopeShowsTheDetailsOfAPlainSurface) {
    Environment::Current()->fog = Fog::None;
    auto cliff = AddCard({0, 0, 100}, 30, "#808080");
    cliff->OwnMaterial()->SetShader("Lit");
    auto countTones = [&](float fieldOfView) {
        camera->fieldOfView = fieldOfView;
        Picture picture = Draw();
        std::set<int> tones;
        for (int x = 100; x < 220; ++x) tones.insert(picture.At(x, 80)[0]);
        return tones.size();
    };
    EXPECT_EQ(countTones(30), 1u);
    EXPECT_GT(countTones(3), 4u);
}

TEST_F(RenderTest, ARenderTextureIsReadAndShownUpright) {
    auto texture = std::make_shared<RenderTexture>(64, 64, 4);
    auto textureCamera = Create("Other")->Add<Camera>();
    textureCamera->transform->SetPosition({100, 0, 0});
    textureCamera->target = texture;
    textureCamera->clear = Clear::Solid;
    textureCamera->depth = -1;
    AddCard({100, 1.5f, 3}, 1, "#FF8000"); // in the upper half

    camera->clear = Clear::Solid;
    auto screenCard = AddCard({0, 0, 2}, 1, "#FFFFFF");
    screenCard->OwnMaterial()->SetTexture("_MainTex", texture);
    Picture picture = Draw(), texturePicture = texture->Read();
    EXPECT_EQ(ColorAt(texturePicture, 32, 58), "FF8000");
    EXPECT_EQ(ColorAt(texturePicture, 32, 6), "000000");
    EXPECT_EQ(ColorAt(picture, 160, 140), "FF8000");
    EXPECT_EQ(ColorAt(picture, 160, 20), "000000");

    texture->Release();
    EXPECT_FALSE(texture->Exists());
    Draw();
    EXPECT_TRUE(texture->Exists());
}

TEST_F(RenderTest, ATextureThatIsShownSmallIsAveraged) {
    Picture stripes(403, 201); // red ones on the left, blue ones on the right
    for (int y = 0; y < stripes.height; ++y)
        for (int x = 0; x < stripes.width; ++x) {
            uint8_t* pixel = stripes.At(x, y);
            pixel[x < stripes.width / 2 ? 0 : 2] = (x + y) % 2 ? 250 : 0;
            pixel[3] = 255;
        }
    auto card = AddCard({0, 0, 3}, 0.3f, "#FFFFFF");
    card->OwnMaterial()->SetTexture("_MainTex", std::make_shared<Texture>(stripes, Texture::Filter::Smooth));
    Picture drawnPicture = Draw();
    for (int x : {-6, 6}) {
        const uint8_t* pixel = drawnPicture.At(160 + x, 80);
        EXPECT_NEAR(pixel[0], x < 0 ? 125 : 0, 3) << x;
        EXPECT_NEAR(pixel[2], x < 0 ? 0 : 125, 3) << x;
    }
}

TEST_F(RenderTest, ASkyMaterialFillsWhatNothingCovers) {
    auto skyMaterial = std::make_shared<Material>("Sky");
    Picture skyPicture(1, 64, {0, 0, 1, 1}); // blue above, red below
    for (int y = 0; y < 32; ++y) skyPicture.At(0, y)[0] = 255, skyPicture.At(0, y)[2] = 0;
    skyMaterial->SetTexture("_MainTex", std::make_shared<Texture>(skyPicture));
    Environment::Current()->fog = Fog::None;
    Environment::Current()->skyMaterial = skyMaterial;
    AddCard({0, 0, 900}, 100, "#00FF00");
    Picture drawnPicture = Draw();
    EXPECT_EQ(ColorAt(drawnPicture, 20, 150), "0000FF");
    EXPECT_EQ(ColorAt(drawnPicture, 20, 10), "FF0000");
    EXPECT_EQ(ColorAt(drawnPicture, 160, 80), "00FF00");
}

TEST_F(RenderTest, ShadowsFollowWhatMovesAndLeaveWhereItWas) {
    Environment& environment = *Environment::Current();
    environment.fog = Fog::None;
    environment.sunHeight = 90;
    environment.shadowCentre = {0, 0, 0};
    environment.shadowSize = 20;
    auto floor = AddCard({0, 0, 0}, 8, "#FFFFFF");
    floor->transform->SetEulerAngles({90, 0, 0}); // its face upwards
    floor->OwnMaterial()->SetShader("Lit");
    auto roof = AddCard({-2, 3, 0}, 1, "#808080");
    roof->transform->SetEulerAngles({90, 0, 0});
    camera->transform->SetPosition({0, 2, 0}); // below the roof
    camera->transform->SetEulerAngles({90, 0, 0});
    camera->fieldOfView = 90;

    auto brightnessAt = [&](float x) {
        Vector3 point = camera->WorldToScreen({x, 0, 0});
        return Draw().At(static_cast<int>(point.x), static_cast<int>(point.y))[0];
    };
    int lightBrightness = brightnessAt(2), shadeBrightness = brightnessAt(-2);
    EXPECT_GT(lightBrightness, shadeBrightness + 40);
    roof->transform->SetPosition({2, 3, 0});
    EXPECT_NEAR(brightnessAt(2), shadeBrightness, 3);
    EXPECT_NEAR(brightnessAt(-2), lightBrightness, 3);
    roof->object->SetActive(false);
    EXPECT_NEAR(brightnessAt(2), lightBrightness, 3);
}

// A floor in the sun, and above it a thin plank that points away from the camera.
struct ShadeTest : RenderTest {
    Ref<MeshRenderer> plank;

    ShadeTest() {
        Environment& environment = *Environment::Current();
        environment.fog = Fog::None;
        environment.sunHeight = 60;
        environment.sunAzimuth = 90;
        auto floor = AddCard({0, 0, 100}, 90, "#FFFFFF");
        floor->transform->SetEulerAngles({90, 0, 0});
        floor->OwnMaterial()->SetShader("Lit");
        plank = AddCard({0, 1, 100}, 0.08f, "#808080");
        plank->transform->SetEulerAngles({90, 0, 0});
        plank->transform->SetLocalScale({1, 10, 1});
        camera->transform->SetPosition({0, 8, 0});
        camera->transform->LookAt({-0.577f, 0, 100});
    }
    int BrightnessAt(Vector3 point) {
        Vector3 screenPoint = camera->WorldToScreen(point);
        return Draw().At(static_cast<int>(screenPoint.x), static_cast<int>(screenPoint.y))[0];
    }
};

TEST_F(ShadeTest, AScopeSeesFineShadows) {
    camera->fieldOfView = 1;
    Vector3 shadePoint(-1 / std::tan(glm::radians(60.0f)), 0, 100);
    int lightBrightness = BrightnessAt(shadePoint + Vector3(0.14f, 0, 0));
    EXPECT_GT(lightBrightness, BrightnessAt(shadePoint) + 40);
    EXPECT_NEAR(lightBrightness, BrightnessAt(shadePoint - Vector3(0.14f, 0, 0)), 3);
}

TEST_F(ShadeTest, ABulletDoesntRedrawTheShadowsOfTheScenery) {
    runtime.Run(1);
    const int& shadowTriangles = Painter::Current().LastFrame().shadowTriangles;
    EXPECT_EQ(shadowTriangles, 0) << "everything stands still";
    auto bullet = AddCard({0, 1, 90}, 0.1f, "#808080");
    Create("smoke")->Add<ParticleSystem>()->rate = 100;
    for (int i = 0; i < 3; ++i) {
        bullet->transform->SetPosition({0, 1, 90.0f + i});
        runtime.Step();
        EXPECT_EQ(shadowTriangles, 2);
    }
    bullet->object->SetActive(false);
    runtime.Step();
    EXPECT_EQ(shadowTriangles, 0);
}

TEST_F(ShadeTest, EachCameraSeesTheShadowsOfItsOwnLayers) {
    camera->fieldOfView = 1;
    Vector3 shadePoint(-1 / std::tan(glm::radians(60.0f)), 0, 100);
    auto otherCamera = Create("First")->Add<Camera>(); // draws first, and doesn't see the plank
    otherCamera->target = std::make_shared<RenderTexture>(64, 64);
    otherCamera->depth = -1;
    otherCamera->layerMask = 1u << 9;
    int shadedBrightness = BrightnessAt(shadePoint);
    plank->object->layer = 9;
    camera->layerMask = ~otherCamera->layerMask;
    EXPECT_GT(BrightnessAt(shadePoint), shadedBrightness + 40);
}

TEST_F(RenderTest, AnOwnMaterialDoesntChangeTheSharedOne) {
    camera->clear = Clear::Solid;
    auto greenCard = AddCard({-1, 0, 3}, 0.5f, "#00FF00"), flashingCard = AddCard({1, 0, 3}, 0.5f, "#00FF00");
    flashingCard->SetMaterial(greenCard->SharedMaterial());
    auto ownMaterial = flashingCard->OwnMaterial();
    EXPECT_EQ(flashingCard->OwnMaterial(), ownMaterial);
    ownMaterial->SetFloat("_Power", 1); // a white flash
    Picture picture = Draw();
    int rightX = static_cast<int>(camera->WorldToScreen({1, 0, 3}).x);
    EXPECT_EQ(ColorAt(picture, rightX, 80), "FFFFFF");
    EXPECT_EQ(ColorAt(picture, 320 - rightX, 80), "00FF00");
    ownMaterial->SetFloat("_alpha_amount", 1.1f); // dissolved
    EXPECT_EQ(ColorAt(Draw(), rightX, 80), "000000");
    LogCapture log;
    ownMaterial->SetShader("Velvet");
    EXPECT_TRUE(log.Has("Velvet"));
}

TEST_F(RenderTest, AHoleOpensOnlyWhatHidesItsPoint) {
    camera->clear = Clear::Solid;
    for (float x : {-1.0f, 1.0f}) {
        auto material = AddCard({x, 0, 3}, 0.5f, "#00FF00")->OwnMaterial();
        material->SetVector("_Hole", {2, 0, 6, 0.3f}); // a point that the card on the right hides
        material->SetFloat("_alpha_amount", 1.1f);
    }
    Picture picture = Draw();
    int rightX = static_cast<int>(camera->WorldToScreen({1, 0, 3}).x);
    EXPECT_EQ(ColorAt(picture, rightX, 80), "000000");
    EXPECT_EQ(ColorAt(picture, 320 - rightX, 80), "00FF00");
}

// Returns the model file with a part of its JSON replaced.
std::string ReplaceInModel(std::string model, const std::string& oldText, const std::string& newText) {
    size_t position = model.find(oldText);
    EXPECT_NE(position, std::string::npos) << oldText;
    model.replace(position, oldText.size(), newText);
    for (size_t lengthPosition : {8, 12}) { // of the file and of the JSON
        uint32_t length = 0;
        std::memcpy(&length, &model[lengthPosition], 4);
        length += static_cast<uint32_t>(newText.size() - oldText.size());
        std::memcpy(&model[lengthPosition], &length, 4);
    }
    return model;
}

TEST(Cameras, ConvertPositionsBeforeAnythingIsDrawn) {
    Runtime runtime;
    Screen::Resized(640, 360);
    Vector3 screenCentre = Create("Eye")->Add<Camera>()->WorldToScreen({0, 0, 5});
    Screen::Resized(1280, 720);
    EXPECT_NEAR(screenCentre.x, 320, 0.1f);
    EXPECT_NEAR(screenCentre.y, 180, 0.1f);
}

TEST(Pictures, AreUnchangedByPacking) {
    Picture picture(300, 40); // with flat, graded, transparent and noisy parts
    for (int y = 1; y < 40; ++y)
        for (int x = 0; x < 300; ++x)
            for (int i = 0; i < 4; ++i)
                picture.At(x, y)[i] =
                    static_cast<uint8_t>(i == 3 && y < 30 ? 255 : x * y / (7 + i) * (y % 5));
    const std::string file = picture.Qoi();
    EXPECT_LT(file.size(), picture.rgba.size());
    const Picture unpackedPicture = Picture::Read(file);
    EXPECT_EQ(unpackedPicture.width, 300);
    EXPECT_EQ(unpackedPicture.rgba, picture.rgba);

    std::string hugeFile = file;
    hugeFile[5] = 0x3F;
    EXPECT_THROW(Picture::Read(hugeFile), AssetError);
    for (size_t length = 0; length < file.size(); length += 97)
        EXPECT_THROW(Picture::Read(file.substr(0, length)), AssetError) << length;
}

TEST(Pictures, AreRefusedBeforeTheyTakeMemoryIfDamaged) {
    auto pngWithSize = [](const std::string& size) { // its header says width and height in four bytes each
        std::string file = Picture(3, 2).Png();
        return file.replace(16, 8, size);
    };
    const std::string jpeg = Picture(64, 64, {1, 0, 0, 1}).Jpeg();
    const std::pair<const char*, std::string> files[] = {
        {"a PNM with its size cut off", "P6 4 2 455#"},
        {"a TGA that claims to be huge", std::string("\0\0\2\0\0\0\0\0\4\0\0\0\x23?R?\x18", 17)},
        {"a PNG without its pixels", pngWithSize({"\0\0\x3f\xff\0\0\x3f\xff", 8})},
        {"a JPEG without its end", jpeg.substr(0, jpeg.size() / 3)},
        {"a JPEG's first bytes", jpeg.substr(0, 3)},
        {"nothing", ""}};
    for (const auto& [description, file] : files)
        EXPECT_THROW(Picture::Read(file), AssetError) << description;
    EXPECT_EQ(Picture::Read(jpeg).width, 64);
    EXPECT_EQ(Picture::Read(Picture(3, 2).Png()).height, 2);
}

TEST(Models, AreUnchangedByPacking) {
    for (const char* name : {"Hound", "Meadow"}) {
        SCOPED_TRACE(name);
        const auto model = Model::ReadFile("tests/render/" + std::string(name) + ".glb");
        const std::string file = PackedModel::Write(*model);
        const auto unpackedModel = PackedModel::Read(file);
        EXPECT_EQ(PackedModel::Write(*unpackedModel), file);
        ASSERT_EQ(unpackedModel->Parts().size(), model->Parts().size());
        for (size_t i = 0; i < model->Parts().size(); ++i)
            EXPECT_EQ(unpackedModel->Parts()[i]->location, model->Parts()[i]->location);
        for (size_t i = 0; i < model->Meshes().size(); ++i) {
            EXPECT_EQ(unpackedModel->Meshes()[i]->positions, model->Meshes()[i]->positions);
            EXPECT_EQ(unpackedModel->Meshes()[i]->indices, model->Meshes()[i]->indices);
        }
        for (size_t length = 4; length < file.size(); length += 1009)
            EXPECT_THROW(PackedModel::Read(file.substr(0, length)), AssetError) << length;
    }
}

TEST_F(RenderTest, ALowerQualityOnlyReducesTheResolutionOfTheScene) {
    Hardware::This().softwareRendering = false;
    Display::Current()->Resize(2560, 64);
    Painter::Current().SetQuality(1);
    int sceneWidth = 0;
    camera->onDrawn.Add(
        [&](Camera& drawnCamera) { sceneWidth = Painter::Current().TargetOf(drawnCamera).Width(); });
    AddCard({0, 0, 25}, 0.5f, "#00FF00")->throwsShadow = false;
    EXPECT_EQ(Draw().width, 2560) << "the UI keeps the full resolution";
    EXPECT_EQ(sceneWidth, 1280);
    EXPECT_EQ(Painter::Current().LastFrame().draws, 0) << "too small to be drawn at this quality";
    Painter::Current().SetQuality(3);
    Draw();
    EXPECT_EQ(Painter::Current().LastFrame().draws, 1);
}

TEST(DamagedFiles, AreReportedAndReplaced) {
    std::stringstream file;
    file << std::ifstream("tests/render/Hound.glb", std::ios::binary).rdbuf();
    std::string modelFile = file.str(), deepList(100'000, '[');
    const std::string firstViewJson = R"({"buffer":0,"byteOffset":0,"byteLength":384})",
                      viewsJson = R"("bufferViews":[)";
    std::map<std::string, std::string> files{
        {"Cut.glb", modelFile.substr(0, 9000)},
        {"CornersBehindTheEnd.glb", ReplaceInModel(modelFile, "\"count\":216", "\"count\":999")},
        {"CornerBelowZero.glb",
         ReplaceInModel(modelFile, R"("POSITION":1,)", R"("POSITION":1},"indices":1,"a":{)")},
        {"PictureOutside.glb",
         ReplaceInModel(
             ReplaceInModel(modelFile, firstViewJson, R"({"buffer":0,"byteOffset":0,"byteLength":99999999})"),
             viewsJson, R"("images":[{"bufferView":0,"mimeType":"image/png"}],)" + viewsJson)},
        {"Deep.glb", ReplaceInModel(modelFile, R"("walk_speed":0.7)",
                                    "\"a\":" + deepList + std::string(deepList.size(), ']'))}};
    for (auto& [name, bytes] : files) {
        SCOPED_TRACE(name);
        Packed packed({{name, bytes}});
        LogCapture log;
        auto model = Assets::Load<Model>(name);
        ASSERT_TRUE(model);
        EXPECT_TRUE(Instantiate(model)->FirstBelow<MeshRenderer>());
        EXPECT_TRUE(log.Has(name)) << log.Text();
    }
    Packed packed({{"Bark.png", "\x89PNG\r\n\x1a\n but no more"}});
    LogCapture log;
    auto picture = Assets::Load<Texture>("Bark.png");
    ASSERT_TRUE(picture);
    EXPECT_GT(picture->Width(), 0);
    EXPECT_TRUE(log.Has("Bark.png")) << log.Text();
}
