// Clouds that are hidden at one time of day, and weather effects. Only scenes of the proving content have
// them.
#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/core/SceneSingleton.h"
#include "game/data/levels/LevelEnums.h"

namespace game {

class SkyCloud : public Component {
  public:
    SceneAtmosphere Atmosphere{}; // the time of day at which the clouds are hidden

    void SetObjectActiv(SceneAtmosphere newAtmosphere) { object->SetActive(newAtmosphere != Atmosphere); }

    void OnStarted() override; // follows the scene's light from now on

    REFLECT(SkyCloud, Component, Atmosphere)
};

REFLECT_ENUM(Weather, Rain01)

class WeatherSystem : public SceneSingleton<WeatherSystem> {
  public:
    struct Kind {
        Weather weather{};
        Ref<SceneObject> shown;
        REFLECT(Kind, void, weather, shown)
    };
    std::vector<Kind> weathers;

    void ShowWeather(Weather weather); // hides all others

    REFLECT(WeatherSystem, Component, weathers)
};

} // namespace game
