// Takes a picture of an animal and shows it on another object.
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/frame/Runtime.h"
#include "engine/render/Display.h"
#include "engine/render/Environment.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/services/Screen.h"
#include "game/spare/world/ScreenShotUtil.h"
#include "tests/core/Root.h"

using namespace game;

TEST(Portrait, ShowsTheAnimalFromTheFront) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    Display::Open({.width = 64, .height = 64, .offscreen = true});
    Screen::Resized(64, 64);
    Root::AddToScene();
    Environment::Current()->fog = Fog::None;
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-0.4f, 1, 0}, {0.4f, 1, 0}, {0.4f, 1.6f, 0}, {-0.4f, 1.6f, 0}};
    mesh->indices = {0, 1, 2, 0, 2, 3};
    mesh->UpdateBounds();
    auto animal = Create("Animal")->Add<MeshRenderer>(), frame = Create("Frame")->Add<MeshRenderer>();
    animal->mesh = mesh;
    animal->SetMaterial(std::make_shared<Material>("Unlit"));
    frame->SetMaterial(std::make_shared<Material>("Unlit"));
    ScreenShotUtil::BeginSS(animal->transform, frame->object);
    runtime.Run(0.1);
    auto texture = std::dynamic_pointer_cast<RenderTexture>(frame->OwnMaterial()->TextureOf("_MainTex"));
    ASSERT_TRUE(texture);
    const Picture image = texture->Read();
    EXPECT_EQ(image.At(32, 32)[0], 255);
    EXPECT_NE(image.At(4, 4)[0], 255);
    EXPECT_FALSE(Find("tempCamera"));
    Display::Close();
}
