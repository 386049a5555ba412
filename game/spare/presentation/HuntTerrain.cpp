#include "game/spare/presentation/HuntTerrain.h"

#include <algorithm>

#include "engine/assets/ObjectTree.h"
#include "engine/frame/Routine.h"
#include "engine/scene/World.h"
#include "game/core/Common.h"
#include "game/core/CoreEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/resources/ResMgr.h"

namespace game {

REGISTER_COMPONENT(HuntTerrain)
REGISTER_COMPONENT(MeshTerrainMatSwitch)
REGISTER_COMPONENT(TerrainLoader)
REGISTER_COMPONENT(ExportTerrainToMesh)

// ---- HuntTerrain ----

static Routine RestorePlantsLater(HuntTerrain* land) {
    co_await Seconds(10);
    land->SetTerrain();
}

void HuntTerrain::OnStarted() {
    if (!MeshRenderer) MeshRenderer = Get<engine::MeshRenderer>();
    if (!Terrain)
        if (const Ref<SceneObject> mainObject = Find("Main"))
            if (const Ref<SceneObject> terrainObject = mainObject->Child("Terrain/Terrain"))
                Terrain = terrainObject->Get<engine::Terrain>();
    if (MatBasemap) MatBasemap->SetShader("Basic/Diffuse");
    if (Terrain && Terrain->terrainData) {
        Terrain->drawHeightmap = false;
        OldData = Terrain->terrainData;
        for (const auto& plant : OldData->details) {
            DetailList.push_back(plant.prototype);
            if (plant.name == "grass05") DetailDefault = plant.prototype;
        }
    }
    GameDebug::Log("SetTerrain HuntTerrain Start");
    StartRoutine(this, RestorePlantsLater(this));

    constexpr float kPlantDistance[] = {40, 50, 60, 80}; // metres, by quality level
    const auto qualityLevel = static_cast<size_t>(Device::quality());
    if (qualityLevel >= std::size(kPlantDistance)) return;
    if (Device::quality() <= Quality::Medium)
        ShowBasemap();
    else
        ShowSplatmap();
    if (!Terrain) return;
    Terrain->detailObjectDistance = kPlantDistance[qualityLevel];
    Terrain->Refresh();
}

void HuntTerrain::ShowMaterial(const std::shared_ptr<Material>& material, bool isSplatmap) {
    if (MeshRenderer && material) MeshRenderer->SetMaterial(material);
    isSplat = isSplatmap;
}

void HuntTerrain::SetTerrain() {
    GameDebug::Log("SetTerrain");
    SetPlants(DetailList);
}
void HuntTerrain::ShowSingle() {
    SetPlants(std::vector(DetailList.size(), DetailDefault));
}

void HuntTerrain::SetDetailVetex(bool isLit) {
    std::vector<std::shared_ptr<Mesh>> plantMeshes;
    if (OldData)
        for (const auto& plant : OldData->details) plantMeshes.push_back(plant.prototype);
    SetPlants(plantMeshes, isLit);
}

void HuntTerrain::SetPlants(const std::vector<std::shared_ptr<Mesh>>& plantMeshes, bool isLit) {
    if (!Terrain || !OldData) return;
    bool isChanged = false;
    for (size_t i = 0; i < std::min(plantMeshes.size(), OldData->details.size()); ++i) {
        isChanged |= std::exchange(OldData->details[i].prototype, plantMeshes[i]) != plantMeshes[i];
        isChanged |= std::exchange(OldData->details[i].vertexLit, isLit) != isLit;
    }
    if (isChanged) Terrain->Refresh();
}

// ---- MeshTerrainMatSwitch ----

void MeshTerrainMatSwitch::OnStarted() {
    EventCenter::GetEvent(ConstKey::Event_DeviceQualityChanged)
        ->Register(this, &MeshTerrainMatSwitch::SetQuality);
    if (Terrain) Destroy(Terrain);
    Terrain = nullptr;
    SetQuality(Device::quality());
}
void MeshTerrainMatSwitch::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_DeviceQualityChanged)
        ->Unregister(this, &MeshTerrainMatSwitch::SetQuality);
}

// ---- TerrainLoader ----

void TerrainLoader::OnStarted() {
    constexpr std::string_view kResourceFolder = "Assets/Resources/";
    std::string path = Path.starts_with(kResourceFolder) ? Path.substr(kResourceFolder.size()) : Path;
    if (const size_t dot = path.rfind('.');
        dot != std::string::npos && path.find('/', dot) == std::string::npos)
        path.erase(dot);
    GameDebug::Log("TerrainLoader Path=" + path + " Config=" + Path);
    if (const auto tree = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(path)) CreateFromPrefab(tree);
}

void TerrainLoader::CreateFromPrefab(const std::shared_ptr<ObjectTree>& tree) {
    Terrain = Instantiate(tree, TerrainParent);
    Terrain->name = "Terrain";
    MeshTerrainSwitch = Terrain->Get<MeshTerrainMatSwitch>();
    if (MeshTerrainSwitch) SetLightMap(*MeshTerrainSwitch);
}

void TerrainLoader::SetLightMap(MeshTerrainMatSwitch& land) {
    for (LightMapInfo& info : land.LightMapInfos) {
        if (!info.PathLightMapRenderRef.empty())
            if (const Ref<SceneObject> referenceObject = Find("Main/Model/" + info.PathLightMapRenderRef))
                info.LightMapRenderRef = referenceObject->Get<MeshRenderer>();
        if (!info.MeshRenderer) continue;
        info.MeshRenderer->lightMap =
            info.LightMapRenderRef ? info.LightMapRenderRef->lightMap : info.LightMapIndex;
        info.MeshRenderer->lightMapPlace = info.LightMapOffsetScale;
    }
}

// ---- ExportTerrainToMesh ----

void ExportTerrainToMesh::OnStarted() {
    if (!terrainData && SourceTerrain) terrainData = SourceTerrain->terrainData;
    if (!terrainData) return;
    if (const SceneObject* parent = object->Parent())
        if (const Ref<SceneObject> terrainObject = parent->Child("Terrain"))
            terrainObject->SetActive(ExportType == ETerrainExportType::None);
    if (Splatmap) Splatmap->object->SetActive(ExportType == ETerrainExportType::Splatmap);
    if (Basemap) Basemap->object->SetActive(ExportType == ETerrainExportType::Basemap);
    if (Splatmap && ExportType == ETerrainExportType::Splatmap) ExportToMeshSplatmap(*Splatmap);
    if (Basemap && ExportType == ETerrainExportType::Basemap) ExportToMeshBasemap(*Basemap);
}

// The texture has a pixel for each point of the terrain. With `createFallbackTextures`, it has 1024 by 1024
// pixels, and there is a normal map.
void ExportTerrainToMesh::ExportToMeshSplatmap(MeshRenderer& renderer) {
    renderer.mesh = terrainData->ToMesh(vertexCountHorizontal, vertexCountVertical, exportHoles);
    auto material = std::make_shared<Material>();
    const int textureSize = createFallbackTextures ? 1024 : terrainData->points;
    material->SetTexture("_MainTex", std::make_shared<Texture>(terrainData->ToPicture(textureSize)));
    if (createFallbackTextures)
        material->SetTexture("_BumpMap", std::make_shared<Texture>(terrainData->ToNormals(textureSize)));
    renderer.SetMaterial(material);
}

void ExportTerrainToMesh::ExportToMeshBasemap(MeshRenderer& renderer) {
    renderer.mesh = terrainData->ToMesh(vertexCountHorizontal, vertexCountVertical, exportHoles);
    auto material = std::make_shared<Material>("Basic/Diffuse");
    material->SetTexture("_MainTex", std::make_shared<Texture>(terrainData->ToPicture(mapsResolution)));
    material->SetTexture("_BumpMap", std::make_shared<Texture>(terrainData->ToNormals(mapsResolution)));
    material->SetTexture("_MetallicGlossMap", Texture::White());
    if (exportHoles) material->SetFloat("_Mode", 1);
    renderer.SetMaterial(material);
}

} // namespace game
