// How a scene looks at one time of day. Each has a template of its own at "SceneLightConfig/" + scene + "/" +
// scene + "_" + atmosphere, "SceneLightConfig/Hunt/Hunt_Dusk".
#pragma once

#include "engine/render/Environment.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/core/SceneName.h"
#include "game/data/levels/LevelEnums.h"

namespace game {

struct SceneInfo {
    SceneName sceneName{};
    SceneAtmosphere Atmosphere{};
    std::shared_ptr<Material> Sky; // none: the place brings a sky of its own
    Color fogColor;
    Fog fogMode = Fog::Valley;
    float fogStartDistance = 0, fogEndDistance = 0, fogDensity = 0;
    REFLECT(SceneInfo, void, sceneName, Atmosphere, Sky, fogColor, fogMode, fogStartDistance, fogEndDistance,
            fogDensity)
};

class SceneInfoConfig : public Component {
  public:
    SceneInfo sceneInfo;
    REFLECT(SceneInfoConfig, Component, sceneInfo)
};

} // namespace game
