// Lights a hunting ground for a time of day and its weather. Part of each ground's scene:
//
//     if (auto light = FindFirst<ChangeSceneLighting>())
//         light->ChangeLightMap(level.sceneName, level.sceneAtmosphere);
#pragma once

#include <optional>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/presentation/light/SceneInfoConfig.h"

namespace game {

class ChangeSceneLighting : public Component {
  public:
    // Does nothing if this light is already set. If its configuration is missing, only logs an error.
    void ChangeLightMap(SceneName scene, SceneAtmosphere atmosphere);
    void Clear() { currentScene.reset(); } // forces the next change, even to the same light

    std::optional<SceneInfo> currentScene; // the configuration that was applied last
    Event<SceneAtmosphere> onChanged;      // for objects that are only shown at some times of day

    // Sets fog, sky and light maps, and shows the objects that belong to this time of day.
    static void Apply(const SceneInfo& info);
    static void SetLightMap(const std::vector<std::shared_ptr<Texture>>& textures);
    static void SetMeshRenderer(const SceneInfo& info); // assigns the light maps to the objects
    static void SceneSunActive();                       // hides the suns that belong to the scene itself

    REFLECT(ChangeSceneLighting, Component)

  private:
    Routine ReadySetMeshRenderer(); // assigns the light maps once the scene's objects exist
};

} // namespace game
