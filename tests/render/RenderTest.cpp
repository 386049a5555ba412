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
    static Ref<MeshRenderer> Card(Vector3 at, float half, const char* color) {
        auto mesh = std::make_shared<Mesh>();
        mesh->positions = {{-half, -half, 0}, {-half, half, 0}, {half, half, 0}, {half, -half, 0}};
        mesh->normals.assign(4, {0, 0, -1});
        mesh->uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        mesh->indices = {0, 1, 2, 0, 2, 3};
        mesh->UpdateBounds();
        auto card = Create("card")->Add<MeshRenderer>();
        card->mesh = mesh;
        card->transform->SetPosition(at);
        auto material = std::make_shared<Material>("Unlit");
        Color tint;
        ParseColor(color, tint);
        material->SetTint(tint);
        card->SetMaterial(material);
        return card;
    }
};

std::string At(const Picture& picture, int x, int y) {
    char text[8];
    const uint8_t* pixel = picture.At(x, y);
    std::snprintf(text, sizeof(text), "%02X%02X%02X", pixel[0], pixel[1], pixel[2]);
    return text;
}

} // namespace

TEST_F(RenderTest, AMeadowAtDusk) {
    auto model = Model::ReadFile("tests/render/Meadow.glb");
    auto place = Instantiate(model->Original());
    EXPECT_FALSE(Environment::Current()->Use(place, "noon"));
    ASSERT_TRUE(Environment::Current()->Use(place, "dusk"));
    ASSERT_TRUE(place->Child("pine"));
    EXPECT_EQ(place->Child("pine")->Get<InstancedMeshRenderer>()->instances->placements.size(), 24u);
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
    int64_t open = brightness(Draw());
    Environment::Current()->probes = std::make_shared<LightProbes>();
    Environment::Current()->probes->probes = {{{0, 1, 0}, {0.2f, 0.2f, 0.2f, 1}}, {{0, 1, 50}, {}}};
    EXPECT_LT(brightness(Draw()), open * 99 / 100);

    // A decal stays at its place on the animal when the animal moves.
    auto red = std::make_shared<Material>("Unlit");
    red->SetTint({1, 0, 0, 1});
    DecalBox box{{1, 0.9f, 0.1f}, LookRotation({-1, 0, 0}), 0.05f, 1.5f, 0, 0};
    auto body = hound->FirstBelow<SkinnedMeshRenderer>();
    ASSERT_TRUE(StickDecal(*body, box, red));
    hound->transform->SetPosition({0, 0.2f, 0});
    Vector3 seen = camera->WorldToScreen({0.22f, 1.1f, 0.1f});
    EXPECT_EQ(At(Draw(), static_cast<int>(seen.x), static_cast<int>(seen.y)), "FF0000");
}

TEST_F(RenderTest, AnOrganIsSeenThroughTheSkinButNotThroughABoulder) {
    Instantiate(Model::ReadFile("tests/render/Hound.glb")->Original());
    Environment::Current()->fog = Fog::None;
    camera->transform->SetPosition({3, 0.8f, 0.1f});
    camera->transform->LookAt({0, 0.8f, 0.1f});
    camera->fieldOfView = 35;
    auto card = [](float x, float half, const char* color) {
        auto made = Card({x, 0.8f, 0.1f}, half, color);
        made->transform->SetRotation(LookRotation({-1, 0, 0}));
        made->OwnMaterial()->doubleSided = true;
        return made;
    };
    auto organ = card(0, 0.05f, "#FF0000");
    organ->OwnMaterial()->SetShader("Ghost");
    organ->OwnMaterial()->SetFloat("_Alpha", 1);
    EXPECT_EQ(At(Draw(), 160, 80), "FF0000");
    card(1, 0.5f, "#808080");
    EXPECT_EQ(At(Draw(), 160, 80), "808080");
}

TEST_F(RenderTest, WaterReflectsAnimalsAndDrawsRingsAroundThoseThatWade) {
    auto pond = Create("water")->Add<MeshRenderer>();
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-4, 0, -4}, {-4, 0, 4}, {4, 0, 4}, {4, 0, -4}};
    mesh->indices = {0, 1, 2, 0, 2, 3};
    mesh->UpdateBounds();
    pond->mesh = mesh;
    auto clear = std::make_shared<Material>("Unlit");
    clear->SetTint({1, 1, 1, 0.01f});
    pond->SetMaterial(clear);
    auto rings = pond->object->Add<WaterRings>();
    auto still = pond->object->Add<StillWater>();
    auto hound = Instantiate(Model::ReadFile("tests/render/Hound.glb")->Original());
    camera->transform->SetPosition({0, 1.5f, -6});
    camera->clear = Clear::Solid;

    auto triangles = [&](Vector3 place, bool mirrors) {
        hound->transform->SetPosition(place);
        still->SetEnabled(mirrors);
        Draw();
        return Painter::Current().LastFrame().triangles;
    };
    const int alone = triangles({0, 0, 5}, false);
    const Picture dry = Draw();
    EXPECT_GT(triangles({0, 0, 5}, true), alone);
    const Picture seen = Draw();
    // The reflection begins at the animal's feet, so all changes are below them.
    int above = 0, below = 0;
    for (int y = 0; y < seen.height; ++y)
        for (int x = 0; x < seen.width; ++x)
            if (At(seen, x, y) != At(dry, x, y)) ++(y < 62 ? below : above);
    EXPECT_EQ(above, 0);
    EXPECT_GT(below, 50);
    EXPECT_EQ(triangles({0, 0, 30}, true), alone); // too far behind the water to be reflected
    clear->SetShader("Water");                     // as on weak devices, where it doesn't reflect the land
    clear->SetFloat("_Waves", 0);
    EXPECT_EQ(triangles({0, 0, 5}, true), alone);
    EXPECT_GT(triangles({0, 0.1f, 3}, true), alone);
    EXPECT_EQ(triangles({0, 2.5f, 3}, true), alone) << "an animal on a rock isn't reflected";
    clear->SetShader("Unlit");
    EXPECT_EQ(rings->Count(), 0);

    triangles({0, -0.3f, 0}, true);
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
    auto pond = Card({0, 0, 10}, 10, "#8090A0");
    pond->transform->SetEulerAngles({90, 0, 0});
    camera->transform->SetPosition({0, 2, 0});
    const auto draw = [&](float waves) {
        auto water = std::make_shared<Material>("Water");
        water->SetFloat("_Waves", waves);
        pond->SetMaterial(water);
        Time::scale = 0;
        return Draw().rgba;
    };
    const auto rippling = draw(1);
    EXPECT_TRUE(draw(2) == rippling);
    Environment::Current()->painted.glow = {1, 1, 0.9f};
    EXPECT_FALSE(draw(2) == rippling);
}

TEST_F(RenderTest, CamerasDrawOverEachOtherByDepthAndLayer) {
    camera->clear = Clear::Solid;
    auto near = Card({0, 0, 5}, 1, "#00FF00");
    auto far = Card({0, 0, 20}, 1.5f, "#0000FF"); // behind the green one, yet drawn over it
    far->object->layer = 3;
    camera->layerMask = ~(1u << 3);
    auto second = Create("Second")->Add<Camera>();
    second->depth = 1;
    second->clear = Clear::Depth;
    second->layerMask = 1u << 3;
    int timesDrawn = 0;
    second->onDrawn.Add([&timesDrawn](Camera&) { ++timesDrawn; });

    Picture picture = Draw();
    EXPECT_EQ(At(picture, 160, 80), "0000FF");
    EXPECT_EQ(At(picture, 160 + 20, 80), "00FF00");
    EXPECT_EQ(At(picture, 10, 10), "000000");
    EXPECT_EQ(timesDrawn, 1);

    // Smooth edges in the first camera's picture don't change what the second camera draws over it.
    near->transform->SetEulerAngles({0, 0, 10});
    camera->samples = 4;
    picture = Draw();
    EXPECT_EQ(At(picture, 160, 80), "0000FF");
    EXPECT_EQ(At(picture, 160 + 20, 80), "00FF00");
    int mixed = 0;
    for (int x = 0; x < 320; ++x) mixed += picture.At(x, 100)[1] % 255 != 0;
    EXPECT_GT(mixed, 0);
    camera->samples = 0;

    Ray ray = camera->ScreenRay({250, 130});
    Vector3 back = camera->WorldToScreen(ray.At(30));
    EXPECT_NEAR(glm::distance(Vector2(back), Vector2(250, 130)), 0, 0.01f);
}

TEST_F(RenderTest, ACoarseMeshIsSeenFromAfarButNotThroughAScope) {
    auto fine = Card({0, 0, 5}, 2, "#00FF00"), coarse = Card({0, 0, 5}, 2, "#0000FF");
    fine->seenUpTo = coarse->seenFrom = 10;
    EXPECT_EQ(At(Draw(), 160, 80), "00FF00");
    for (const auto& card : {fine, coarse}) card->transform->SetPosition({0, 0, 30});
    EXPECT_EQ(At(Draw(), 160, 80), "0000FF");
    camera->fieldOfView = 10;
    EXPECT_EQ(At(Draw(), 160, 80), "00FF00");
}

TEST_F(RenderTest, AScopeShowsTheDetailsOfAPlainSurface) {
    Environment::Current()->fog = Fog::None;
    auto cliff = Card({0, 0, 100}, 30, "#808080");
    cliff->OwnMaterial()->SetShader("Lit");
    auto tones = [&](float fieldOfView) {
        camera->fieldOfView = fieldOfView;
        Picture seen = Draw();
        std::set<int> found;
        for (int x = 100; x < 220; ++x) found.insert(seen.At(x, 80)[0]);
        return found.size();
    };
    EXPECT_EQ(tones(30), 1u);
    EXPECT_GT(tones(3), 4u);
}

TEST_F(RenderTest, ARenderTextureIsReadAndShownUpright) {
    auto texture = std::make_shared<RenderTexture>(64, 64, 4);
    auto other = Create("Other")->Add<Camera>();
    other->transform->SetPosition({100, 0, 0});
    other->target = texture;
    other->clear = Clear::Solid;
    other->depth = -1;
    Card({100, 1.5f, 3}, 1, "#FF8000"); // in the upper half

    camera->clear = Clear::Solid;
    auto shown = Card({0, 0, 2}, 1, "#FFFFFF");
    shown->OwnMaterial()->SetTexture("_MainTex", texture);
    Picture picture = Draw(), own = texture->Read();
    EXPECT_EQ(At(own, 32, 58), "FF8000");
    EXPECT_EQ(At(own, 32, 6), "000000");
    EXPECT_EQ(At(picture, 160, 140), "FF8000");
    EXPECT_EQ(At(picture, 160, 20), "000000");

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
    auto card = Card({0, 0, 3}, 0.3f, "#FFFFFF");
    card->OwnMaterial()->SetTexture("_MainTex", std::make_shared<Texture>(stripes, Texture::Filter::Smooth));
    Picture seen = Draw();
    for (int x : {-6, 6}) {
        const uint8_t* pixel = seen.At(160 + x, 80);
        EXPECT_NEAR(pixel[0], x < 0 ? 125 : 0, 3) << x;
        EXPECT_NEAR(pixel[2], x < 0 ? 0 : 125, 3) << x;
    }
}

TEST_F(RenderTest, ASkyMaterialFillsWhatNothingCovers) {
    auto sky = std::make_shared<Material>("Sky");
    Picture picture(1, 64, {0, 0, 1, 1}); // blue above, red below
    for (int y = 0; y < 32; ++y) picture.At(0, y)[0] = 255, picture.At(0, y)[2] = 0;
    sky->SetTexture("_MainTex", std::make_shared<Texture>(picture));
    Environment::Current()->fog = Fog::None;
    Environment::Current()->skyMaterial = sky;
    Card({0, 0, 900}, 100, "#00FF00");
    Picture seen = Draw();
    EXPECT_EQ(At(seen, 20, 150), "0000FF");
    EXPECT_EQ(At(seen, 20, 10), "FF0000");
    EXPECT_EQ(At(seen, 160, 80), "00FF00");
}

TEST_F(RenderTest, ShadowsFollowWhatMovesAndLeaveWhereItWas) {
    Environment& air = *Environment::Current();
    air.fog = Fog::None;
    air.sunHeight = 90;
    air.shadowCentre = {0, 0, 0};
    air.shadowSize = 20;
    auto floor = Card({0, 0, 0}, 8, "#FFFFFF");
    floor->transform->SetEulerAngles({90, 0, 0}); // its face upwards
    floor->OwnMaterial()->SetShader("Lit");
    auto roof = Card({-2, 3, 0}, 1, "#808080");
    roof->transform->SetEulerAngles({90, 0, 0});
    camera->transform->SetPosition({0, 2, 0}); // below the roof
    camera->transform->SetEulerAngles({90, 0, 0});
    camera->fieldOfView = 90;

    auto brightness = [&](float x) {
        Vector3 point = camera->WorldToScreen({x, 0, 0});
        return Draw().At(static_cast<int>(point.x), static_cast<int>(point.y))[0];
    };
    int light = brightness(2), shade = brightness(-2);
    EXPECT_GT(light, shade + 40);
    roof->transform->SetPosition({2, 3, 0});
    EXPECT_NEAR(brightness(2), shade, 3);
    EXPECT_NEAR(brightness(-2), light, 3);
    roof->object->SetActive(false);
    EXPECT_NEAR(brightness(2), light, 3);
}

// A floor in the sun, and above it a thin plank that points away from the camera.
struct ShadeTest : RenderTest {
    Ref<MeshRenderer> plank;

    ShadeTest() {
        Environment& air = *Environment::Current();
        air.fog = Fog::None;
        air.sunHeight = 60;
        air.sunAzimuth = 90;
        auto floor = Card({0, 0, 100}, 90, "#FFFFFF");
        floor->transform->SetEulerAngles({90, 0, 0});
        floor->OwnMaterial()->SetShader("Lit");
        plank = Card({0, 1, 100}, 0.08f, "#808080");
        plank->transform->SetEulerAngles({90, 0, 0});
        plank->transform->SetLocalScale({1, 10, 1});
        camera->transform->SetPosition({0, 8, 0});
        camera->transform->LookAt({-0.577f, 0, 100});
    }
    int Brightness(Vector3 place) {
        Vector3 point = camera->WorldToScreen(place);
        return Draw().At(static_cast<int>(point.x), static_cast<int>(point.y))[0];
    }
};

TEST_F(ShadeTest, AScopeSeesFineShadows) {
    camera->fieldOfView = 1;
    Vector3 shade(-1 / std::tan(glm::radians(60.0f)), 0, 100);
    int light = Brightness(shade + Vector3(0.14f, 0, 0));
    EXPECT_GT(light, Brightness(shade) + 40);
    EXPECT_NEAR(light, Brightness(shade - Vector3(0.14f, 0, 0)), 3);
}

TEST_F(ShadeTest, ABulletDoesntRedrawTheShadowsOfTheScenery) {
    runtime.Run(1);
    const int& drawn = Painter::Current().LastFrame().shadowTriangles;
    EXPECT_EQ(drawn, 0) << "everything stands still";
    auto bullet = Card({0, 1, 90}, 0.1f, "#808080");
    Create("smoke")->Add<ParticleSystem>()->rate = 100;
    for (int i = 0; i < 3; ++i) {
        bullet->transform->SetPosition({0, 1, 90.0f + i});
        runtime.Step();
        EXPECT_EQ(drawn, 2);
    }
    bullet->object->SetActive(false);
    runtime.Step();
    EXPECT_EQ(drawn, 0);
}

TEST_F(ShadeTest, EachCameraSeesTheShadowsOfItsOwnLayers) {
    camera->fieldOfView = 1;
    Vector3 shade(-1 / std::tan(glm::radians(60.0f)), 0, 100);
    auto first = Create("First")->Add<Camera>(); // draws first, and doesn't see the plank
    first->target = std::make_shared<RenderTexture>(64, 64);
    first->depth = -1;
    first->layerMask = 1u << 9;
    int shaded = Brightness(shade);
    plank->object->layer = 9;
    camera->layerMask = ~first->layerMask;
    EXPECT_GT(Brightness(shade), shaded + 40);
}

TEST_F(RenderTest, AnOwnMaterialDoesntChangeTheSharedOne) {
    camera->clear = Clear::Solid;
    auto left = Card({-1, 0, 3}, 0.5f, "#00FF00"), right = Card({1, 0, 3}, 0.5f, "#00FF00");
    right->SetMaterial(left->SharedMaterial());
    auto own = right->OwnMaterial();
    EXPECT_EQ(right->OwnMaterial(), own);
    own->SetFloat("_Power", 1); // a white flash
    Picture picture = Draw();
    int side = static_cast<int>(camera->WorldToScreen({1, 0, 3}).x);
    EXPECT_EQ(At(picture, side, 80), "FFFFFF");
    EXPECT_EQ(At(picture, 320 - side, 80), "00FF00");
    own->SetFloat("_alpha_amount", 1.1f); // dissolved
    EXPECT_EQ(At(Draw(), side, 80), "000000");
    LogCapture log;
    own->SetShader("Velvet");
    EXPECT_TRUE(log.Has("Velvet"));
}

TEST_F(RenderTest, AHoleOpensOnlyWhatHidesItsPoint) {
    camera->clear = Clear::Solid;
    for (float x : {-1.0f, 1.0f}) {
        auto material = Card({x, 0, 3}, 0.5f, "#00FF00")->OwnMaterial();
        material->SetVector("_Hole", {2, 0, 6, 0.3f}); // a point that the card on the right hides
        material->SetFloat("_alpha_amount", 1.1f);
    }
    Picture picture = Draw();
    int side = static_cast<int>(camera->WorldToScreen({1, 0, 3}).x);
    EXPECT_EQ(At(picture, side, 80), "000000");
    EXPECT_EQ(At(picture, 320 - side, 80), "00FF00");
}

// Returns the model file with a part of its JSON replaced.
std::string Changed(std::string model, const std::string& from, const std::string& to) {
    size_t at = model.find(from);
    EXPECT_NE(at, std::string::npos) << from;
    model.replace(at, from.size(), to);
    for (size_t length : {8, 12}) { // positions of the file's length and of the JSON's
        uint32_t bytes = 0;
        std::memcpy(&bytes, &model[length], 4);
        bytes += static_cast<uint32_t>(to.size() - from.size());
        std::memcpy(&model[length], &bytes, 4);
    }
    return model;
}

TEST(Cameras, ConvertPositionsBeforeAnythingIsDrawn) {
    Runtime runtime;
    Screen::Resized(640, 360);
    Vector3 middle = Create("Eye")->Add<Camera>()->WorldToScreen({0, 0, 5});
    Screen::Resized(1280, 720);
    EXPECT_NEAR(middle.x, 320, 0.1f);
    EXPECT_NEAR(middle.y, 180, 0.1f);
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
    const Picture read = Picture::Read(file);
    EXPECT_EQ(read.width, 300);
    EXPECT_EQ(read.rgba, picture.rgba);

    std::string huge = file;
    huge[5] = 0x3F;
    EXPECT_THROW(Picture::Read(huge), AssetError);
    for (size_t length = 0; length < file.size(); length += 97)
        EXPECT_THROW(Picture::Read(file.substr(0, length)), AssetError) << length;
}

TEST(Pictures, AreRefusedBeforeTheyTakeMemoryIfDamaged) {
    auto png = [](const std::string& size) { // its header says width and height in four bytes each
        std::string file = Picture(3, 2).Png();
        return file.replace(16, 8, size);
    };
    const std::string jpeg = Picture(64, 64, {1, 0, 0, 1}).Jpeg();
    const std::pair<const char*, std::string> files[] = {
        {"a PNM with its size cut off", "P6 4 2 455#"},
        {"a TGA that claims to be huge", std::string("\0\0\2\0\0\0\0\0\4\0\0\0\x23?R?\x18", 17)},
        {"a PNG without its pixels", png({"\0\0\x3f\xff\0\0\x3f\xff", 8})},
        {"a JPEG without its end", jpeg.substr(0, jpeg.size() / 3)},
        {"a JPEG's first bytes", jpeg.substr(0, 3)},
        {"nothing", ""}};
    for (const auto& [what, file] : files) EXPECT_THROW(Picture::Read(file), AssetError) << what;
    EXPECT_EQ(Picture::Read(jpeg).width, 64);
    EXPECT_EQ(Picture::Read(Picture(3, 2).Png()).height, 2);
}

TEST(Models, AreUnchangedByPacking) {
    for (const char* name : {"Hound", "Meadow"}) {
        SCOPED_TRACE(name);
        const auto model = Model::ReadFile("tests/render/" + std::string(name) + ".glb");
        const std::string file = PackedModel::Write(*model);
        const auto read = PackedModel::Read(file);
        EXPECT_EQ(PackedModel::Write(*read), file);
        ASSERT_EQ(read->Parts().size(), model->Parts().size());
        for (size_t i = 0; i < model->Parts().size(); ++i)
            EXPECT_EQ(read->Parts()[i]->location, model->Parts()[i]->location);
        for (size_t i = 0; i < model->Meshes().size(); ++i) {
            EXPECT_EQ(read->Meshes()[i]->positions, model->Meshes()[i]->positions);
            EXPECT_EQ(read->Meshes()[i]->indices, model->Meshes()[i]->indices);
        }
        for (size_t length = 4; length < file.size(); length += 1009)
            EXPECT_THROW(PackedModel::Read(file.substr(0, length)), AssetError) << length;
    }
}

TEST_F(RenderTest, ALowerQualityOnlyReducesTheResolutionOfTheScene) {
    Hardware::This().softwareRendering = false;
    Display::Current()->Resize(2560, 64);
    Painter::Current().SetQuality(1);
    int scene = 0;
    camera->onDrawn.Add([&](Camera& each) { scene = Painter::Current().TargetOf(each).Width(); });
    Card({0, 0, 25}, 0.5f, "#00FF00")->throwsShadow = false;
    EXPECT_EQ(Draw().width, 2560) << "the UI keeps the full resolution";
    EXPECT_EQ(scene, 1280);
    EXPECT_EQ(Painter::Current().LastFrame().draws, 0) << "too small to be drawn at this quality";
    Painter::Current().SetQuality(3);
    Draw();
    EXPECT_EQ(Painter::Current().LastFrame().draws, 1);
}

TEST(DamagedFiles, AreReportedAndReplaced) {
    std::stringstream file;
    file << std::ifstream("tests/render/Hound.glb", std::ios::binary).rdbuf();
    std::string whole = file.str(), deep(100'000, '[');
    const std::string firstView = R"({"buffer":0,"byteOffset":0,"byteLength":384})",
                      views = R"("bufferViews":[)";
    std::map<std::string, std::string> files{
        {"Cut.glb", whole.substr(0, 9000)},
        {"CornersBehindTheEnd.glb", Changed(whole, "\"count\":216", "\"count\":999")},
        {"CornerBelowZero.glb", Changed(whole, R"("POSITION":1,)", R"("POSITION":1},"indices":1,"a":{)")},
        {"PictureOutside.glb",
         Changed(Changed(whole, firstView, R"({"buffer":0,"byteOffset":0,"byteLength":99999999})"), views,
                 R"("images":[{"bufferView":0,"mimeType":"image/png"}],)" + views)},
        {"Deep.glb", Changed(whole, R"("walk_speed":0.7)", "\"a\":" + deep + std::string(deep.size(), ']'))}};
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
