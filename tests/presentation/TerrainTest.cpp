// Terrain from a height map.
#include <gtest/gtest.h>

#include "game/spare/presentation/HuntTerrain.h"
#include "tests/assets/Packed.h"

using namespace game;

namespace {

struct TerrainTest : testing::Test {
    Packed package{
        {{"Assets/HotRes/Terrain/Vale.json",
          R"({"components": [{"type": "MeshTerrainMatSwitch", "LightMapInfos": [{"MeshRenderer": "land", "LightMapIndex": 2}]}],
                         "children": [{"name": "land", "components": [{"type": "MeshRenderer"}]}]})"}}};
    std::shared_ptr<TerrainData> data = std::make_shared<TerrainData>();

    TerrainTest() {
        data->size = {20, 4, 10};
        data->points = 3;
        data->heights = {0, 0, 0, 0, 1, 0, 0, 0, 0};
        data->kinds = {{1, 0, 0, 1}, {0, 1, 0, 1}};
        data->earth = {0, 0, 0, 0, 1, 0, 0, 0, -1};
        data->details = {{"grass05", std::make_shared<Mesh>(), {{0.5f, 0.5f, 1}, {0, 0, 1}}},
                         {"reed", std::make_shared<Mesh>(), {{0.25f, 0.5f, 1}}}};
    }
};

TEST_F(TerrainTest, FollowsTheQualityAndKeepsItsPlants) {
    const struct {
        Quality quality;
        bool isSplat;
        float viewDistance;
    } kCases[] = {{Quality::Low, false, 40},
                  {Quality::Medium, false, 50},
                  {Quality::High, true, 60},
                  {Quality::VeryHigh, true, 80}};
    for (const auto& [quality, isSplat, viewDistance] : kCases) {
        Device::SetQuality(quality);
        const Ref<SceneObject> mainObject = Create("Main");
        auto terrain = Create("Terrain", Create("Terrain", mainObject))->Add<Terrain>();
        terrain->terrainData = data;
        const auto huntTerrain = Create("ground", mainObject)->Add<HuntTerrain>();
        huntTerrain->MatBasemap = std::make_shared<Material>();
        huntTerrain->MatSplatmap = std::make_shared<Material>();
        auto groundRenderer = huntTerrain->object->Add<MeshRenderer>();
        package.runtime.Step();
        EXPECT_EQ(groundRenderer->SharedMaterial(),
                  isSplat ? huntTerrain->MatSplatmap : huntTerrain->MatBasemap);
        const auto plants = terrain->object->AllBelow<InstancedMeshRenderer>();
        ASSERT_EQ(plants.size(), 2u);
        EXPECT_EQ(plants[0]->seenUpTo, viewDistance);
        EXPECT_FLOAT_EQ(plants[0]->instances->placements[0][3].y, 4); // on the summit
        const auto reedMesh = plants[1]->mesh;
        huntTerrain->ShowSingle();
        EXPECT_EQ(plants[1]->mesh, plants[0]->mesh);
        for (bool isLit : {true, false}) {
            huntTerrain->SetDetailVetex(isLit);
            EXPECT_EQ(plants[1]->SharedMaterial()->Shader(), isLit ? "Lit" : "Grass");
        }
        package.runtime.Run(10.5);
        EXPECT_EQ(plants[1]->mesh, reedMesh);
        DestroyNow(mainObject);
    }
}

TEST_F(TerrainTest, BecomesAMeshWithPictures) {
    auto exporter = Create("export")->Add<ExportTerrainToMesh>();
    exporter->terrainData = data;
    exporter->vertexCountHorizontal = exporter->vertexCountVertical = 3;
    exporter->exportHoles = true;
    exporter->Basemap = Create("base")->Add<MeshRenderer>();
    exporter->Splatmap = Create("splat")->Add<MeshRenderer>();
    exporter->ExportType = ETerrainExportType::Basemap;
    package.runtime.Step();
    const auto mesh = exporter->Basemap->mesh;
    ASSERT_TRUE(mesh && !exporter->Splatmap->object->ActiveSelf());
    EXPECT_EQ(mesh->positions[4], Vector3(10, 4, 5));
    EXPECT_GT(glm::dot(glm::cross(mesh->positions[mesh->indices[1]] - mesh->positions[mesh->indices[0]],
                                  mesh->positions[mesh->indices[2]] - mesh->positions[mesh->indices[0]]),
                       kUp),
              0);
    const auto baseTexture = exporter->Basemap->SharedMaterial()->TextureOf("_MainTex");
    EXPECT_EQ(baseTexture->Width(), 512);
    EXPECT_EQ(baseTexture->Pixels().At(256, 256)[1], 255);
}

TEST_F(TerrainTest, ATerrainTemplateGetsItsLightMap) {
    auto loader = Create("loader")->Add<TerrainLoader>();
    loader->Path = "Assets/Resources/Terrain/Vale.prefab";
    package.runtime.Step();
    ASSERT_TRUE(loader->Terrain);
    EXPECT_EQ(loader->Terrain->FirstBelow<MeshRenderer>()->lightMap, 2);
}

} // namespace
