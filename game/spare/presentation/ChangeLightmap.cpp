#include "game/spare/presentation/ChangeLightmap.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/scene/World.h"
#include "engine/services/Application.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/resources/ResMgr.h"

namespace game {

REGISTER_COMPONENT(ChangeLightmap)
REGISTER_DATA(SceneLightConfig)

namespace {

std::string ToLowerCase(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

std::shared_ptr<Texture> LoadPicture(const ChangeLightmap::LightMapLoadAction& loadAsset,
                                     const std::string& folder, const std::vector<std::string>& names,
                                     size_t index) {
    if (index >= names.size() || names[index].empty()) return nullptr;
    auto picture =
        std::dynamic_pointer_cast<Texture>(loadAsset(folder, names[index], ChangeLightmap::Kind::Picture));
    // No mipmaps: they would blend areas of the light map that belong to different objects.
    if (picture) picture->SetFilter(Texture::Filter::Linear);
    return picture;
}

} // namespace

std::shared_ptr<Asset> ChangeLightmap::LoadFromRes(const std::string& folder, const std::string& name,
                                                   Kind kind) {
    const std::string path = "lightmaps/" + folder + "/" + name;
    if (!Assets::Exists("Assets/HotRes/" + path)) return nullptr;
    if (kind == Kind::Text) return AssetKit::ResMgr::Instance().LoadAssets<TextAsset>(path);
    return AssetKit::ResMgr::Instance().LoadAssets<Texture>(path);
}

void ChangeLightmap::OnCreated() {
    if (instance) return Destroy(object);
    instance = this;
    loadOnAwake = true;
    LoadByName("scenes_city05_02_night");
}

void ChangeLightmap::LoadByName(const std::string& folder) {
    if (!folder.empty()) m_resourceFolder = folder;
    lightingScenariosData = LoadByFolder(m_resourceFolder);
}

std::shared_ptr<LightingScenarioData> ChangeLightmap::LoadByName(const std::string& scene,
                                                                 E_LightMapType type,
                                                                 const LightMapLoadAction& loadAsset) const {
    return LoadByFolder(ToLowerCase(scene + "_" + ToText(type)), loadAsset);
}

std::shared_ptr<LightingScenarioData> ChangeLightmap::LoadJsonData(const std::string& folder,
                                                                   const LightMapLoadAction& loadAsset) {
    const auto textAsset = std::dynamic_pointer_cast<TextAsset>(
        loadAsset(folder, jsonFileName.substr(0, jsonFileName.find('.')), Kind::Text));
    return textAsset ? LightingScenarioData::Read(textAsset->text) : nullptr;
}

std::shared_ptr<LightingScenarioData>
ChangeLightmap::LoadByFolder(const std::string& folder, const LightMapLoadAction& loadAsset) const {
    auto scenario = LoadJsonData(folder, loadAsset);
    if (!scenario) return nullptr;
    for (size_t i = 0; i < scenario->maps.size(); ++i) {
        LightMap& lightMap = scenario->maps[i];
        lightMap.color = LoadPicture(loadAsset, folder, scenario->lightmapsNames, i);
        if (scenario->lightmapsMode == 0) continue;
        lightMap.direction = LoadPicture(loadAsset, folder, scenario->lightmapsDirNames, i);
        if (i < scenario->hasShadow.size() && scenario->hasShadow[i])
            lightMap.shadowMask = LoadPicture(loadAsset, folder, scenario->lightmapsShadowNames, i);
    }
    ApplyNodeInfo(*scenario);
    LoadLightProbes(*scenario);
    ApplyRendererInfo(scenario->lightObjInfos);
    ApplyFogInfo(scenario->fog);
    LightMaps() = scenario->maps;
    return scenario;
}

void ChangeLightmap::ApplyNodeInfo(const LightingScenarioData& scenario) {
    if (scenario.nodeInfos.empty()) return;
    const Ref<SceneObject> parent = Find(scenario.nodeInfoParentName);
    if (!parent) return;
    for (const auto& node : scenario.nodeInfos)
        if (const Ref<SceneObject> child = parent->Child(node.NodePath)) child->SetActive(node.Active);
}

// Our light probes have the same light in all directions: the first coefficient of each colour.
void ChangeLightmap::LoadLightProbes(const LightingScenarioData& scenario) {
    const std::shared_ptr<LightProbes>& currentProbes = Environment::Current()->probes;
    if (scenario.lightProbes.empty() || !currentProbes) return;
    constexpr size_t kCoefficientsPerColor = 9;
    auto newProbes =
        std::make_shared<LightProbes>(*currentProbes); // the original belongs to an asset package
    for (size_t i = 0; i < std::min(newProbes->probes.size(), scenario.lightProbes.size()); ++i) {
        const std::vector<float>& coefficients = scenario.lightProbes[i].coefficients;
        if (coefficients.size() < 3 * kCoefficientsPerColor) {
            Log::Info("Warning, error when trying to load lightprobes for scenario ");
            return;
        }
        newProbes->probes[i].light = {coefficients[0], coefficients[kCoefficientsPerColor],
                                      coefficients[2 * kCoefficientsPerColor], 1};
    }
    Environment::Current()->probes = newProbes;
}

void ChangeLightmap::ApplyRendererInfo(const std::vector<LightObjInfo>& infos) {
    for (const LightObjInfo& info : infos) {
        const Ref<SceneObject> object = Find(info.rendererPath);
        const Ref<MeshRenderer> renderer = object ? object->Get<MeshRenderer>() : nullptr;
        if (!renderer) continue;
        const LightObjInfo::Place& area = info.lightmapOffsetScale;
        renderer->lightMap = info.lightmapIndex;
        renderer->lightMapPlace = {area.x, area.y, area.z, area.w};
    }
}

void ChangeLightmap::ApplyFogInfo(const LightingScenarioData::FogInfo& fog) {
    Environment& environment = *Environment::Current();
    constexpr Fog kFogModes[] = {Fog::Linear, Fog::Exponential, Fog::ExponentialSquared};
    environment.fog = fog.Enable ? kFogModes[std::clamp(fog.Mode, 1, 3) - 1] : Fog::None;
    environment.fogNear = {fog.Color.r, fog.Color.g, fog.Color.b, fog.Color.a};
    environment.fogStart = fog.Start;
    environment.fogEnd = fog.End;
    environment.fogDensity = fog.Density;
}

std::string ChangeLightmap::GetResourcesDirectory() const {
    return Application::DataFolder() + "/Resources/" + m_resourceFolder + "/";
}
bool ChangeLightmap::CheckResourcesDirectoryExists() const {
    return std::filesystem::is_directory(GetResourcesDirectory());
}
std::string ChangeLightmap::GetJsonFile(const std::string& path) {
    return ReadFile(path).value_or("");
}

SceneInfo SceneLightConfig::GetSceneLightData(const SceneInfo& scene) {
    GameDebug::Log(FormatText("========> GetSceneLightData   {0}_Building_static", scene.sceneName));
    SceneInfo lightData;
    lightData.sceneName = scene.sceneName;
    lightData.Atmosphere = scene.Atmosphere;
    if (const Ref<SceneObject> model = Find("model"))
        for (const Ref<MeshRenderer>& renderer : model->AllBelow<MeshRenderer>())
            lightData.MeshRendererLightmaps.push_back({.lightmapIndex = renderer->lightMap,
                                                       .lightmapScaleOffset = renderer->lightMapPlace,
                                                       .path = renderer->object->Path()});
    return lightData;
}

} // namespace game
