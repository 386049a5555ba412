// A mesh with texture coordinates takes its ambient light from its light map, any other mesh from the
// environment.
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/light/LightMaps.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/scene/World.h"

using namespace engine;

TEST(LightMap, LightsOnlyMeshesWithTextureCoordinates) {
    Runtime runtime;
    Display::Open({.width = 64, .height = 64, .offscreen = true});
    Create("Eye")->Add<Camera>();
    Environment& environment = *Environment::Current();
    environment.fog = Fog::None;
    environment.shadows = false;
    environment.sunStrength = 0;
    environment.earth = environment.sky = {0.5f, 0.5f, 0.5f, 1};

    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-9, -9, 5}, {-9, 9, 5}, {9, 9, 5}, {9, -9, 5}};
    mesh->normals.assign(4, -kForward);
    mesh->indices = {0, 1, 2, 0, 2, 3};
    mesh->UpdateBounds();
    auto wall = Create("wall")->Add<MeshRenderer>();
    wall->mesh = mesh;
    wall->SetMaterial(std::make_shared<Material>());
    wall->lightMap = 0;

    // Red light of half the normal brightness on the left, white light on the right.
    Picture light(2, 1, {0.25f, 0, 0, 1});
    for (int channel = 0; channel < 3; ++channel) light.At(1, 0)[channel] = 128;
    LightMaps() = {{std::make_shared<Texture>(light, Texture::Filter::Nearest)}};
    auto drawnColor = [&] {
        runtime.Step();
        const Picture picture = Display::Current()->Read();
        const uint8_t* pixel = picture.At(32, 32);
        return std::array<int, 3>{pixel[0] / 8, pixel[1] / 8, pixel[2] / 8};
    };
    const std::array<int, 3> ambientColor{16, 16, 16}, red{16, 0, 0}, white{31, 31, 31};
    EXPECT_EQ(drawnColor(), ambientColor) << "the mesh has no texture coordinates yet";
    mesh->uvs.assign(4, {0.25f, 0.5f});
    mesh->Touch();
    EXPECT_EQ(drawnColor(), red);
    wall->lightMapPlace = {1, 1, 0.5f, 0};
    EXPECT_EQ(drawnColor(), white);
    wall->lightMap = 1; // there is no such map
    EXPECT_EQ(drawnColor(), ambientColor);

    // The lamp hangs above. At a right angle to its light, the wall is half as bright as when facing it.
    wall->lightMap = 0;
    wall->lightMapPlace = {1, 1, 0, 0};
    auto plainTexture = [](Color color) {
        return std::make_shared<Texture>(Picture(1, 1, color), Texture::Filter::Nearest);
    };
    LightMaps()[0].direction = plainTexture({0.5f, 1, 0.5f, 1});
    EXPECT_EQ(drawnColor()[0], 8);
    mesh->normals.assign(4, kUp);
    mesh->Touch();
    EXPECT_EQ(drawnColor(), red);

    environment.sunStrength = 1;
    const int sunlitGreen = drawnColor()[1];
    EXPECT_GT(sunlitGreen, 0);
    LightMaps()[0].shadowMask = plainTexture({0, 0, 0, 1});
    EXPECT_EQ(drawnColor(), red);
    LightMaps().clear();
    Display::Close();
}
