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
void ShowHour(SceneAtmosphere atmosphere) {
    const Ref<SceneObject> hours = Find("氛围开关");
    if (!hours) return;
    const char* const groups[] = {"白天打开，其余关闭",
                                  "黄昏打开，其余关闭",
                                  "晚上打开，其余关闭",
                                  "Noon",
                                  "Mist",
                                  "Rain",
                                  "Snowfall",
                                  "Clearing"};
    const auto now = static_cast<size_t>(atmosphere);
    if (now >= std::size(groups)) return;
    for (const char* group : groups)
        if (auto other = hours->Child(group); other && group != groups[now]) other->SetActive(false);
    if (auto shown = hours->Child(groups[now])) shown->SetActive(true);
}

// Finds an object by its path, also in the viewer, where scenes have an extra root object.
Ref<SceneObject> At(const std::string& path) {
    if (Ref<SceneObject> found = Find(path)) return found;
    const size_t end = path.find('/');
    const Ref<SceneObject> top = end == std::string::npos ? nullptr : Find(path.substr(0, end));
    return top ? top->Child(path.substr(end + 1)) : nullptr;
}

// Lights the windows of houses.
void LightWindows(SceneName scene, bool isLit) {
    std::vector<const char*> houses{"NY_PD_D", "Los_Angeles404"};
    if (scene == SceneName::Los_Angeles)
        houses.insert(houses.end(), {"Chapter3_Build41", "Chapter3_Landmark02_00"});
    for (const char* name : houses)
        if (const Ref<SceneObject> house = Find(name))
            if (const Ref<Renderer> renderer = house->Get<Renderer>())
                if (const auto look = renderer->OwnMaterial()) look->SetFloat("_Emmision_Toggle", isLit);
}

// Shows the strings of lamps above the streets.
void LightStrips(SceneName scene, bool isLit) {
    const Ref<SceneObject> model = Find("model");
    const Ref<SceneObject> place = model ? model->Child(0) : nullptr;
    if (!place) return;
    if (const Ref<SceneObject> strips = place->Child(ToText(scene) + "_dengdai")) strips->SetActive(isLit);
}

} // namespace

void ChangeSceneLighting::ChangeLightMap(SceneName scene, SceneAtmosphere atmosphere) {
    GameDebug::Log(FormatText("=========> 更改灯光贴图  场景{0}  氛围{1}", scene, atmosphere));
    if (currentScene && currentScene->sceneName == scene && currentScene->Atmosphere == atmosphere) return;
    currentScene.reset();
    const auto tree =
        Assets::Load<ObjectTree>(FormatText("Assets/HotRes/SceneLightConfig/{0}/{0}_{1}", scene, atmosphere));
    if (!tree) return Log::Error(FormatText("{0}场景{1}氛围的灯光配置预制件不存在", scene, atmosphere));
    const Ref<SceneInfoConfig> config = tree->Original()->Get<SceneInfoConfig>();
    if (!config) return Log::Error(FormatText("{0}场景{1}氛围的灯光配置不存在", scene, atmosphere));
    currentScene = config->sceneInfo;
    Apply(*currentScene);
    if (!currentScene->MeshRendererLightmaps.empty()) StartOnRoot(ReadySetMeshRenderer());
    onChanged.Raise(atmosphere);
}

void ChangeSceneLighting::Apply(const SceneInfo& info) {
    SceneSunActive();
    Environment& air = *Environment::Current();
    air.skyMaterial = info.Sky;
    air.fogNear = info.fogColor;
    air.fog = info.fogMode;
    air.fogStart = info.fogStartDistance;
    air.fogEnd = info.fogEndDistance;
    air.fogDensity = info.fogDensity;
    air.probes = info.LightProbes;
    LightWindows(info.sceneName, BasicAtmosphere(info.Atmosphere) != SceneAtmosphere::Morn);
    LightStrips(info.sceneName, info.Atmosphere == SceneAtmosphere::Night);
    ShowHour(info.Atmosphere);
    SetLightMap(info.Lightmaps);
}

void ChangeSceneLighting::SceneSunActive() {
    if (const Ref<SceneObject> suns = Find("ChangingSunStateInScene"))
        if (const auto state = suns->Get<ChangingSunStateInScene>()) state->ChangingSunState(false);
}

void ChangeSceneLighting::SetLightMap(const std::vector<std::shared_ptr<Texture>>& maps) {
    std::vector<LightMap>& set = LightMaps();
    set.clear();
    for (const auto& map : maps) {
        // Mipmaps would mix neighbouring areas of the light map.
        if (map) map->SetFilter(Texture::Filter::Linear);
        set.push_back({.color = map});
    }
}

Routine ChangeSceneLighting::ReadySetMeshRenderer() {
    const Ref<ChangeSceneLighting> self(this);
    for (int frame = 0; frame < 3; ++frame) co_await NextFrame();
    if (self && self->currentScene) SetMeshRenderer(*self->currentScene);
}

void ChangeSceneLighting::SetMeshRenderer(const SceneInfo& info) {
    for (const MeshRendererLightmap& baked : info.MeshRendererLightmaps) {
        const Ref<SceneObject> object = At(baked.path);
        const Ref<MeshRenderer> renderer = object ? object->Get<MeshRenderer>() : nullptr;
        if (!renderer) {
            Log::Error("灯光贴图路径不存在" + baked.path);
            continue;
        }
        const Ref<SceneObject> parent = object->Parent();
        const Ref<RecordGridInformation> recorded = object->Get<RecordGridInformation>();
        if (recorded && recorded->mesh && parent && parent->Get<RecordGridInformation>())
            renderer->mesh = recorded->mesh;
        renderer->lightMap = baked.lightmapIndex;
        renderer->lightMapPlace = baked.lightmapScaleOffset;
    }
}

} // namespace game
