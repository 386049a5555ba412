#include "game/presentation/light/ChangeSceneLighting.h"

#include "engine/assets/ObjectTree.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"

namespace game {

REGISTER_COMPONENT(ChangeSceneLighting)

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
}

void ChangeSceneLighting::Apply(const SceneInfo& info) {
    Environment& air = *Environment::Current();
    air.skyMaterial = info.Sky;
    air.fogNear = info.fogColor;
    air.fog = info.fogMode;
    air.fogStart = info.fogStartDistance;
    air.fogEnd = info.fogEndDistance;
    air.fogDensity = info.fogDensity;

    // What is only there at that hour: sun and sky of the place, lamps, sounds. Those of the other hours go
    // first.
    const Ref<SceneObject> hours = Find("氛围开关");
    if (!hours) return;
    const char* const groups[] = {"白天打开，其余关闭", "黄昏打开，其余关闭", "晚上打开，其余关闭"};
    const auto now = static_cast<size_t>(info.Atmosphere);
    if (now >= std::size(groups)) return;
    for (const char* group : groups)
        if (auto other = hours->Child(group); other && group != groups[now]) other->SetActive(false);
    if (auto shown = hours->Child(groups[now])) shown->SetActive(true);
}

} // namespace game
