// Lights a ground for one hour and its weather. Stands in each ground's scene:
//
//     if (auto light = FindFirst<ChangeSceneLighting>()) light->ChangeLightMap(level.sceneName,
//     level.sceneAtmosphere);
#pragma once

#include <optional>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/presentation/light/SceneInfoConfig.h"

namespace game {

class ChangeSceneLighting : public Component {
  public:
    // The same again does nothing. Without a configuration the ground stays as it is, and the log says so.
    void ChangeLightMap(SceneName scene, SceneAtmosphere atmosphere);
    void Clear() { currentScene.reset(); } // the next change is applied in any case

    std::optional<SceneInfo> currentScene; // what was applied last
    Event<SceneAtmosphere> onChanged;      // for what only belongs to some hours

    // Air, sky, baked light, and what is only there at that hour.
    static void Apply(const SceneInfo& info);
    static void SetLightMap(const std::vector<std::shared_ptr<engine::Texture>>& maps);
    static void SetMeshRenderer(const SceneInfo& info); // tells things where their light lies
    static void SceneSunActive();                       // hides the scene's own suns

    REFLECT(ChangeSceneLighting, Component)

  private:
    Routine ReadySetMeshRenderer(); // what came with the scene has to be there
};

} // namespace game
