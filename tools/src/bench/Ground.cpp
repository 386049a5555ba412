// Draws a scene like that of a hunt, without the game's code: land, grass, two animals, a sun with shadows,
// and a HUD.
#include <cmath>

#include <epoxy/gl.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/frame/Runtime.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/render/models/Model.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "engine/services/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasCamera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "tools/src/bench/Figure.h"

using namespace engine;

namespace {

float HeightAt(float x, float z) {
    return 3 * std::sin(x * 0.05f) * std::cos(z * 0.04f) - 2;
}

std::shared_ptr<Mesh> MakeLand(int cellsPerSide, float width) {
    auto mesh = std::make_shared<Mesh>();
    for (int z = 0; z <= cellsPerSide; ++z)
        for (int x = 0; x <= cellsPerSide; ++x) {
            float east = (static_cast<float>(x) / cellsPerSide - 0.5f) * width,
                  north = static_cast<float>(z) / cellsPerSide * width;
            mesh->positions.push_back({east, HeightAt(east, north), north});
            mesh->normals.push_back(kUp);
            mesh->colors.push_back({0.4f, 0.55f, 0.45f, 1});
        }
    auto pointsPerRow = static_cast<uint32_t>(cellsPerSide + 1);
    for (uint32_t z = 0; z + 1 < pointsPerRow; ++z)
        for (uint32_t x = 0; x + 1 < pointsPerRow; ++x) {
            uint32_t firstCorner = z * pointsPerRow + x;
            for (uint32_t corner : {firstCorner, firstCorner + pointsPerRow, firstCorner + pointsPerRow + 1,
                                    firstCorner, firstCorner + pointsPerRow + 1, firstCorner + 1})
                mesh->indices.push_back(corner);
        }
    mesh->UpdateBounds();
    return mesh;
}

std::shared_ptr<Mesh> MakeGrassTuft() {
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-0.3f, 0, 0}, {0.3f, 0, 0}, {0, 0.6f, 0},
                       {0, 0, -0.3f}, {0, 0, 0.3f}, {0, 0.6f, 0.1f}};
    mesh->normals.assign(6, kUp);
    mesh->colors.assign(6, {0.45f, 0.6f, 0.4f, 1});
    mesh->indices = {0, 1, 2, 3, 4, 5};
    mesh->UpdateBounds();
    return mesh;
}

Ref<SceneObject> MakeAnimal(Vector3 position) {
    auto model = Assets::Load<Model>("Assets/HotRes/Models/Deer");
    if (!model) return nullptr;
    auto animal = Instantiate(model->Original());
    animal->transform->SetPosition(position);
    if (auto clipPlayer = animal->FirstBelow<ClipPlayer>(); clipPlayer && !model->Clips().empty())
        clipPlayer->Play(model->Clips()[0]);
    return animal;
}

void MakeHud() {
    auto canvas = Create("HUD");
    canvas->Add<Canvas>();
    for (int i = 0; i < 60; ++i) {
        auto panel = Create("panel", canvas);
        auto rect = panel->Add<RectTransform>();
        rect->SetSizeDelta({160, 60});
        rect->SetAnchoredPosition(
            {(i % 12 - 5.5f) * 175, (i / 12 < 2 ? 500.0f : -380.0f) - 70.0f * (i / 12 % 3)});
        panel->Add<Image>()->color = {0.1f, 0.2f, 0.25f, 0.8f};
        auto label = Create("label", panel);
        label->Add<RectTransform>()->Stretch();
        auto text = label->Add<Text>();
        text->text = "Shot " + std::to_string(i);
        text->size = 30;
    }
}

} // namespace

FIGURE("a frame of a hunting ground with its HUD, 1280x720", 12) {
    Runtime runtime;
    Screen::Resized(1280, 720);
    Display::Open({.width = 1280, .height = 720, .offscreen = true});
    Assets::OpenAll("build/package");

    auto camera = Create("camera")->Add<Camera>();
    camera->transform->SetPosition({0, 4, -2});
    camera->object->Add<CanvasCamera>();
    auto environment = Environment::Current();
    environment->shadowSize = 60;
    environment->shadowCentre = {0, 0, 30};

    auto landMaterial = std::make_shared<Material>();
    auto land = Create("land")->Add<MeshRenderer>();
    land->mesh = MakeLand(67, 300); // 8,978 triangles
    land->SetMaterial(landMaterial);
    auto grass = Create("grass")->Add<InstancedMeshRenderer>();
    grass->mesh = MakeGrassTuft();
    grass->instances = std::make_shared<Instances>();
    for (int i = 0; i < 1500; ++i) {
        float x = static_cast<float>(i % 50 - 25) * 1.2f, z = 3 + static_cast<float>(i / 50) * 1.9f;
        grass->instances->placements.push_back(Placement({x, HeightAt(x, z), z}, kIdentity, Vector3(1)));
    }
    auto grassMaterial = std::make_shared<Material>();
    grassMaterial->doubleSided = true;
    grass->SetMaterial(grassMaterial);
    for (float x : {-6.0f, 6.0f})
        if (!MakeAnimal({x, HeightAt(x, 25), 25}))
            state.SkipWithError("the model of the deer is missing: run tools/pack first");
    MakeHud();

    for (int i = 0; i < 5; ++i) runtime.Step();
    for (auto _ : state) {
        runtime.Step();
        glFinish();
    }
    Display::Current()->SavePicture("build/bench-ground.png");
    Display::Close();
}
