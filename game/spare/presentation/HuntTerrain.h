// Land of a field of heights: a mesh made of it is drawn, and the field itself keeps the plants. Scenes carry
// these components; the game's own grounds are models and have none.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/ObjectTree.h"
#include "engine/render/land/Terrain.h"
#include "engine/render/models/MeshRenderer.h"
#include "game/core/Device.h"

namespace game {

// On the mesh: how it looks, and how far plants are drawn, by the device's level at the start.
class HuntTerrain : public engine::Component {
  public:
    MaybeRef<engine::MeshRenderer> MeshRenderer; // none: the one beside it
    std::shared_ptr<Material> MatBasemap, MatSplatmap;
    MaybeRef<engine::Terrain> Terrain; // none: "Terrain/Terrain" below the scene's "Main"
    std::shared_ptr<engine::TerrainData> OldData;
    std::vector<std::shared_ptr<engine::Mesh>> DetailList; // what grows there, in its order
    std::shared_ptr<engine::Mesh> DetailDefault;           // of "grass05"
    bool isSplat = true;

    void ShowBasemap() { Show(MatBasemap, false); }
    void ShowSplatmap() { Show(MatSplatmap, true); }
    void SetTerrain();               // all plants as they were
    void ShowSingle();               // "grass05" everywhere
    void SetDetailVetex(bool isLit); // as things are, until the plants are as they were

    void OnStarted() override;

    REFLECT(HuntTerrain, engine::Component, MeshRenderer, MatBasemap, MatSplatmap, Terrain)

  private:
    void Show(const std::shared_ptr<Material>& material, bool splat);
    void Grow(const std::vector<std::shared_ptr<engine::Mesh>>& plants, bool isLit = false);
};

struct MeshTerrainInfo {
    MaybeRef<engine::MeshRenderer> MeshRenderer;
    std::shared_ptr<Material> MatSplat, MatBase;
    REFLECT(MeshTerrainInfo, void, MeshRenderer, MatSplat, MatBase)
};

struct LightMapInfo {                                               // where the light of a piece of land lies
    MaybeRef<engine::MeshRenderer> MeshRenderer, LightMapRenderRef; // whose map it shares
    int LightMapIndex = -1;
    Vector4 LightMapOffsetScale{1, 1, 0, 0};
    std::string PathLightMapRenderRef; // below "Main/Model"
    REFLECT(LightMapInfo, void, MeshRenderer, LightMapRenderRef, LightMapIndex, LightMapOffsetScale,
            PathLightMapRenderRef)
};

// On a template of land: it takes the place of the field that it was made of.
class MeshTerrainMatSwitch : public engine::Component {
  public:
    MaybeRef<SceneObject> Terrain;
    std::vector<MeshTerrainInfo> MeshTerrainInfos;
    std::vector<LightMapInfo> LightMapInfos;

    void SetQuality(Quality) {} // it looks the same on all levels

    void OnStarted() override;
    void OnDestroyed() override;

    REFLECT(MeshTerrainMatSwitch, engine::Component, Terrain, MeshTerrainInfos, LightMapInfos)
};

// Brings such a template.
class TerrainLoader : public engine::Component {
  public:
    MaybeRef<SceneObject> TerrainParent;
    std::string Path; // "Assets/Resources/Terrain/Vale.prefab"
    Ref<SceneObject> Terrain;
    Ref<MeshTerrainMatSwitch> MeshTerrainSwitch;

    void CreateFromPrefab(const std::shared_ptr<engine::ObjectTree>& tree);
    void SetLightMap(MeshTerrainMatSwitch& land);

    void OnStarted() override;

    REFLECT(TerrainLoader, engine::Component, TerrainParent, Path)
};

REFLECT_ENUM(ETerrainExportType, None, Splatmap, Basemap)

// Makes a mesh and its pictures of a field, when the scene starts.
class ExportTerrainToMesh : public engine::Component {
  public:
    MaybeRef<engine::Terrain> SourceTerrain;
    std::shared_ptr<engine::TerrainData> terrainData; // none: the field's own
    int vertexCountHorizontal = 100, vertexCountVertical = 100;
    bool exportHoles = false, createFallbackTextures = false;
    int mapsResolution = 512;
    MaybeRef<engine::MeshRenderer> Splatmap, Basemap;
    ETerrainExportType ExportType = ETerrainExportType::None;

    void ExportToMeshSplatmap(engine::MeshRenderer& onto);
    void ExportToMeshBasemap(engine::MeshRenderer& onto);

    void OnStarted() override;

    REFLECT(ExportTerrainToMesh, engine::Component, SourceTerrain, terrainData, vertexCountHorizontal,
            vertexCountVertical, exportHoles, createFallbackTextures, mapsResolution, Splatmap, Basemap,
            ExportType)
};

} // namespace game
