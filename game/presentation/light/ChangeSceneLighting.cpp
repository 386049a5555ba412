#include "game/presentation/light/ChangeSceneLighting.h"

#include "engine/assets/ObjectTree.h"
#include "engine/base/Log.h"
#include "engine/render/light/LightMaps.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/scene/World.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"
#include "game/presentation/light/SceneSunObjCtrl.h"

namespace game {

REGISTER_COMPONENT(ChangeSceneLighting)

namespace {

// Shows the objects of this time of day, such as sun, sky, lamps and sounds, and hides those of the others.
void ShowAtmosphereObjects(SceneAtmosphere atmosphere) {
    const Ref<SceneObject> groupParent = Find("氛围开关");
    if (!groupParent) return;
    const char* const groupNames[] = {"白天打开，其余关闭",
                                      "黄昏打开，其余关闭",
                                      "晚上打开，其余关闭",
                                      "Noon",
                                      "Mist",
                                      "Rain",
                                      "Snowfall",
                                      "Clearing"};
    const auto activeIndex = static_cast<size_t>(atmosphere);
    if (activeIndex >= std::size(groupNames)) return;
    for (const char* groupName : groupNames)
        if (auto otherGroup = groupParent->Child(groupName);
            otherGroup && groupName != groupNames[activeIndex])
            otherGroup->SetActive(false);
    if (auto activeGroup = groupParent->Child(groupNames[activeIndex])) activeGroup->SetActive(true);
}

// Finds an object by its path, also in the viewer, where scenes have an extra root object.
Ref<SceneObject> FindByPath(const std::string& path) {
    if (Ref<SceneObject> found = Find(path)) return found;
    const size_t rootEnd = path.find('/');
    const Ref<SceneObject> root = rootEnd == std::string::npos ? nullptr : Find(path.substr(0, rootEnd));
    return root ? root->Child(path.substr(rootEnd + 1)) : nullptr;
}

// Lights the windows of houses.
void LightWindows(SceneName scene, bool isLit) {
    std::vector<const char*> houseNames{"NY_PD_D", "Los_Angeles404"};
    if (scene == SceneName::Los_Angeles)
        houseNames.insert(houseNames.end(), {"Chapter3_Build41", "Chapter3_Landmark02_00"});
    for (const char* name : houseNames)
        if (const Ref<SceneObject> house = Find(name))
            if (const Ref<Renderer> renderer = house->Get<Renderer>())
                if (const auto material = renderer->OwnMaterial())
                    material->SetFloat("_Emmision_Toggle", isLit);
}

// Shows the strings of lamps above the streets.
void ShowLampStrings(SceneName scene, bool isShown) {
    const Ref<SceneObject> model = Find("model");
    const Ref<SceneObject> sceneModel = model ? model->Child(0) : nullptr;
    if (!sceneModel) return;
    if (const Ref<SceneObject> lampStrings = sceneModel->Child(ToText(scene) + "_dengdai"))
        lampStrings->SetActive(isShown);
}

} // namespace

void ChangeSceneLighting::ChangeLightMap(SceneName scene, SceneAtmosphere atmosphere) {
    GameDebug::Log(FormatText("=========> 更改灯光贴图  场景{0}  氛围{1}", scene, atmosphere));
    if (currentScene && currentScene->sceneName == scene && currentScene->Atmosphere == atmosphere) return;
    currentScene.reset();
    const auto configTree =
        Assets::Load<ObjectTree>(FormatText("Assets/HotRes/SceneLightConfig/{0}/{0}_{1}", scene, atmosphere));
    if (!configTree) return Log::Error(FormatText("{0}场景{1}氛围的灯光配置预制件不存在", scene, atmosphere));
    const Ref<SceneInfoConfig> config = configTree->Original()->Get<SceneInfoConfig>();
    if (!config) return Log::Error(FormatText("{0}场景{1}氛围的灯光配置不存在", scene, atmosphere));
    currentScene = config->sceneInfo;
    Apply(*currentScene);
    if (!currentScene->MeshRendererLightmaps.empty()) StartOnRoot(ReadySetMeshRenderer());
    onChanged.Raise(atmosphere);
}

void ChangeSceneLighting::Apply(const SceneInfo& info) {
    SceneSunActive();
    Environment& environment = *Environment::Current();
    environment.skyMaterial = info.Sky;
    environment.fogNear = info.fogColor;
    environment.fog = info.fogMode;
    environment.fogStart = info.fogStartDistance;
    environment.fogEnd = info.fogEndDistance;
    environment.fogDensity = info.fogDensity;
    environment.probes = info.LightProbes;
    LightWindows(info.sceneName, BasicAtmosphere(info.Atmosphere) != SceneAtmosphere::Morn);
    ShowLampStrings(info.sceneName, info.Atmosphere == SceneAtmosphere::Night);
    ShowAtmosphereObjects(info.Atmosphere);
    SetLightMap(info.Lightmaps);
}

void ChangeSceneLighting::SceneSunActive() {
    if (const Ref<SceneObject> suns = Find("ChangingSunStateInScene"))
        if (const auto sunState = suns->Get<ChangingSunStateInScene>()) sunState->ChangingSunState(false);
}

void ChangeSceneLighting::SetLightMap(const std::vector<std::shared_ptr<Texture>>& textures) {
    std::vector<LightMap>& lightMaps = LightMaps();
    lightMaps.clear();
    for (const auto& texture : textures) {
        // Mipmaps would mix neighbouring areas of the light map.
        if (texture) texture->SetFilter(Texture::Filter::Linear);
        lightMaps.push_back({.color = texture});
    }
}

Routine ChangeSceneLighting::ReadySetMeshRenderer() {
    const Ref<ChangeSceneLighting> self(this);
    for (int frame = 0; frame < 3; ++frame) co_await NextFrame();
    if (self && self->currentScene) SetMeshRenderer(*self->currentScene);
}

void ChangeSceneLighting::SetMeshRenderer(const SceneInfo& info) {
    for (const MeshRendererLightmap& bakedLight : info.MeshRendererLightmaps) {
        const Ref<SceneObject> object = FindByPath(bakedLight.path);
        const Ref<MeshRenderer> renderer = object ? object->Get<MeshRenderer>() : nullptr;
        if (!renderer) {
            Log::Error("灯光贴图路径不存在" + bakedLight.path);
            continue;
        }
        const Ref<SceneObject> parent = object->Parent();
        const Ref<RecordGridInformation> bakedMesh = object->Get<RecordGridInformation>();
        if (bakedMesh && bakedMesh->mesh && parent && parent->Get<RecordGridInformation>())
            renderer->mesh = bakedMesh->mesh;
        renderer->lightMap = bakedLight.lightmapIndex;
        renderer->lightMapPlace = bakedLight.lightmapScaleOffset;
    }
}

} // namespace game
