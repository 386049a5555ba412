// Clouds that are there at every hour but one, and weather.
#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/core/SceneSingleton.h"
#include "game/data/levels/LevelEnums.h"

namespace game {

class SkyCloud : public engine::Component {
  public:
    SceneAtmosphere Atmosphere{}; // when the sky is clear

    void SetObjectActiv(SceneAtmosphere now) { object->SetActive(now != Atmosphere); }

    void OnStarted() override; // from then on the scene's light tells the hour

    REFLECT(SkyCloud, engine::Component, Atmosphere)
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

    void ShowWeather(Weather weather); // and no other

    REFLECT(WeatherSystem, engine::Component, weathers)
};

} // namespace game
