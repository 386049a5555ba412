#include "game/presentation/light/SkyCloud.h"

#include "engine/scene/World.h"
#include "game/presentation/light/ChangeSceneLighting.h"

namespace game {

REGISTER_COMPONENT(SkyCloud)
REGISTER_COMPONENT(WeatherSystem)

void SkyCloud::OnStarted() {
    const Ref<ChangeSceneLighting> light = FindFirst<ChangeSceneLighting>();
    if (!light) return;
    light->onChanged.Add(this, &SkyCloud::SetObjectActiv);
    if (light->currentScene) SetObjectActiv(light->currentScene->Atmosphere);
}

void WeatherSystem::ShowWeather(Weather weather) {
    for (const Kind& each : weathers)
        if (each.shown) each.shown->SetActive(each.weather == weather);
}

} // namespace game
