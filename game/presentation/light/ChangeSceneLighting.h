// Lights a ground for morning, dusk or night. Stands in each ground's scene:
//
//     if (auto light = FindFirst<ChangeSceneLighting>()) light->ChangeLightMap(level.sceneName,
//     level.sceneAtmosphere);
#pragma once

#include <optional>

#include "game/presentation/light/SceneInfoConfig.h"

namespace game {

class ChangeSceneLighting : public Component {
  public:
    // The same again does nothing. Without a configuration the ground stays as it is, and the log says so.
    void ChangeLightMap(SceneName scene, SceneAtmosphere atmosphere);

    std::optional<SceneInfo> currentScene; // what was applied last

    REFLECT(ChangeSceneLighting, Component)

  private:
    static void Apply(const SceneInfo& info);
};

} // namespace game
