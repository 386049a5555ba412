// Components for scenes with a terrain. The ground is drawn as a mesh that was made from the terrain, and the
// terrain itself draws only the plants. The game's own grounds are models and don't use these components.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/ObjectTree.h"
#include "engine/render/land/Terrain.h"
#include "engine/render/models/MeshRenderer.h"
#include "game/core/Device.h"

namespace game {

// Belongs on the object with the ground's mesh. Chooses the mesh's material, and how far plants are drawn, by
// the device's quality level at the start.
class HuntTerrain : public Component {
  public:
    MaybeRef<MeshRenderer> MeshRenderer; // null = the one on the same object
    // `MatBasemap` is for quality levels up to `Medium`, `MatSplatmap` for higher ones.
    std::shared_ptr<Material> MatBasemap, MatSplatmap;
    MaybeRef<Terrain> Terrain;                     // null = "Terrain/Terrain" below the scene's "Main"
    std::shared_ptr<TerrainData> OldData;          // the data of `Terrain`
    std::vector<std::shared_ptr<Mesh>> DetailList; // the terrain's plants, in its order
    std::shared_ptr<Mesh> DetailDefault;           // the plant "grass05"
    bool isSplat = true;                           // whether `MatSplatmap` is shown

    void ShowBasemap() { ShowMaterial(MatBasemap, false); }
    void ShowSplatmap() { ShowMaterial(MatSplatmap, true); }
    void SetTerrain();               // restores the original plants
    void ShowSingle();               // replaces all plants by "grass05"
    void SetDetailVetex(bool isLit); // lights plants like other objects, until `SetTerrain`

    void OnStarted() override;

    REFLECT(HuntTerrain, Component, MeshRenderer, MatBasemap, MatSplatmap, Terrain)

  private:
    void ShowMaterial(const std::shared_ptr<Material>& material, bool isSplatmap);
    void SetPlants(const std::vector<std::shared_ptr<Mesh>>& plantMeshes, bool isLit = false);
};

struct MeshTerrainInfo {
    MaybeRef<MeshRenderer> MeshRenderer;
    std::shared_ptr<Material> MatSplat, MatBase;
    REFLECT(MeshTerrainInfo, void, MeshRenderer, MatSplat, MatBase)
};

// The light map area of a piece of land. `MeshRenderer` uses the light map of `LightMapRenderRef` or, if that
// is null, the one with `LightMapIndex`.
struct LightMapInfo {
    MaybeRef<MeshRenderer> MeshRenderer, LightMapRenderRef;
    int LightMapIndex = -1;
    Vector4 LightMapOffsetScale{1, 1, 0, 0};
    std::string PathLightMapRenderRef; // below "Main/Model"
    REFLECT(LightMapInfo, void, MeshRenderer, LightMapRenderRef, LightMapIndex, LightMapOffsetScale,
            PathLightMapRenderRef)
};

// Belongs on the root of a land's template. Destroys the terrain from which the land's meshes were made.
class MeshTerrainMatSwitch : public Component {
  public:
    MaybeRef<SceneObject> Terrain;
    std::vector<MeshTerrainInfo> MeshTerrainInfos;
    std::vector<LightMapInfo> LightMapInfos;

    void SetQuality(Quality) {} // looks the same on all quality levels

    void OnStarted() override;
    void OnDestroyed() override;

    REFLECT(MeshTerrainMatSwitch, Component, Terrain, MeshTerrainInfos, LightMapInfos)
};

// Loads the template of a land into the scene, and sets its light maps.
class TerrainLoader : public Component {
  public:
    MaybeRef<SceneObject> TerrainParent;
    std::string Path; // "Assets/Resources/Terrain/Vale.prefab"
    Ref<SceneObject> Terrain;
    Ref<MeshTerrainMatSwitch> MeshTerrainSwitch;

    void CreateFromPrefab(const std::shared_ptr<ObjectTree>& tree);
    void SetLightMap(MeshTerrainMatSwitch& land);

    void OnStarted() override;

    REFLECT(TerrainLoader, Component, TerrainParent, Path)
};

REFLECT_ENUM(ETerrainExportType, None, Splatmap, Basemap)

// Converts a terrain to a textured mesh when the scene starts.
class ExportTerrainToMesh : public Component {
  public:
    MaybeRef<Terrain> SourceTerrain;
    std::shared_ptr<TerrainData> terrainData; // null = that of `SourceTerrain`
    int vertexCountHorizontal = 100, vertexCountVertical = 100;
    bool exportHoles = false, createFallbackTextures = false;
    int mapsResolution = 512;
    MaybeRef<MeshRenderer> Splatmap, Basemap;
    ETerrainExportType ExportType = ETerrainExportType::None;

    void ExportToMeshSplatmap(MeshRenderer& renderer);
    void ExportToMeshBasemap(MeshRenderer& renderer);

    void OnStarted() override;

    REFLECT(ExportTerrainToMesh, Component, SourceTerrain, terrainData, vertexCountHorizontal,
            vertexCountVertical, exportHoles, createFallbackTextures, mapsResolution, Splatmap, Basemap,
            ExportType)
};

} // namespace game
