#include "engine/render/Environment.h"

#include <cmath>

#include "engine/assets/DataObject.h"
#include "engine/frame/Runtime.h"
#include "engine/render/Extras.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_DATA(Environment)

namespace {
struct Air {
    const std::shared_ptr<Environment> environment = std::make_shared<Environment>();
};
} // namespace

std::shared_ptr<Environment> Environment::Current() {
    return Runtime::Current().Part<Air>().environment;
}

Vector3 Environment::ToSun() const {
    float azimuth = glm::radians(heading + sunAzimuth), elevation = glm::radians(sunHeight);
    return {std::sin(azimuth) * std::cos(elevation), std::sin(elevation),
            std::cos(azimuth) * std::cos(elevation)};
}

Vector4 Environment::Wind(double time) const {
    // Clouds swing back and forth, so that they never leave the sky. They turn back too slowly to be noticed.
    constexpr double kSwingDegrees = 30;  // to each side
    constexpr double kSwingSeconds = 700; // there and back
    float azimuth = glm::radians(heading + windAzimuth);
    double cloudDrift = glm::radians(kSwingDegrees) * std::sin(time * 2 * 3.14159265 / kSwingSeconds);
    return {std::sin(azimuth), std::cos(azimuth), windStrength, static_cast<float>(cloudDrift)};
}

void Environment::SetSunDirection(Vector3 lightDirection) {
    Vector3 toSun = -Normalized(lightDirection);
    sunHeight = glm::degrees(std::asin(toSun.y));
    sunAzimuth = glm::degrees(std::atan2(toSun.x, toSun.z)) - heading;
}

void Environment::Read(const Extras& settings) {
    struct Number {
        const char* name;
        float* value;
    };
    for (auto [name, value] : {Number{"sun_azimuth", &sunAzimuth},
                               {"sun_height", &sunHeight},
                               {"sun_strength", &sunStrength},
                               {"wind_azimuth", &windAzimuth},
                               {"fog_start", &fogStart},
                               {"fog_density", &fogDensity},
                               {"mist", &mist},
                               {"mist_base", &mistBase},
                               {"mist_height", &mistHeight}})
        *value = settings.Number(name, *value);
    struct Paint {
        const char* name;
        Color* value;
    };
    for (auto [name, value] : {Paint{"sun", &sun},
                               {"sky", &sky},
                               {"earth", &earth},
                               {"fog_near", &fogNear},
                               {"fog_middle", &fogMiddle},
                               {"fog_far", &fogFar},
                               {"water", &water}})
        *value = settings.ColorOf(name, *value);
    // The weaker the ambient light, the more fill light is needed on the side away from the sun.
    fill = settings.Number("fill", 2.8f * std::pow(1 - sky.g, 3.0f));
    windStrength = settings.Number("wind_strength", 0.5f);
    cloudShade = settings.Number("cloud_shade", 0.35f);
    fog = Fog::Valley;
    horizon = fogFar;
}

bool Environment::Use(Ref<SceneObject> model, std::string_view timeOfDay) {
    Extras* lightSettings = nullptr;
    for (const Ref<Extras>& extras : model->AllBelow<Extras>(true))
        if (extras->object->name == "light_" + std::string(timeOfDay)) lightSettings = extras.Get();
    if (!lightSettings) return false;
    paintedSky = {};
    for (SceneObject* node : lightSettings->object->Parent()->Children())
        if (node->name.starts_with("sky_")) {
            bool isCurrentSky = node->name.substr(4) == timeOfDay;
            node->SetActive(isCurrentSky);
            if (isCurrentSky) paintedSky = PaintedSky(*node);
        }
    Vector3 placeForward = lightSettings->object->Parent()->transform->Forward();
    heading = glm::degrees(std::atan2(placeForward.x, placeForward.z));
    shadowCentre = model->transform->Position() + placeForward * 95.0f;
    Read(*lightSettings);
    return true;
}

} // namespace engine
