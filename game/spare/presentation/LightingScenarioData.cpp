#include "game/spare/presentation/LightingScenarioData.h"

#include <nlohmann/json.hpp>

#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/render/Renderer.h"

namespace game {

Ref<Renderer> RendererInfo::GetLightObj(const Ref<SceneObject>& object) const {
    return object ? object->Get<Renderer>() : nullptr;
}

void LightingScenarioData::GetTextName() {
    lightmapsNames.clear();
    lightmapsDirNames.clear();
    lightmapsShadowNames.clear();
    auto textureName = [](const std::shared_ptr<Texture>& texture) {
        return texture ? texture->location.substr(texture->location.rfind('/') + 1) : std::string();
    };
    for (const LightMap& lightMap : maps) {
        lightmapsNames.push_back(textureName(lightMap.color));
        lightmapsDirNames.push_back(textureName(lightMap.direction));
        lightmapsShadowNames.push_back(textureName(lightMap.shadowMask));
    }
}

std::shared_ptr<LightingScenarioData> LightingScenarioData::Read(const std::string& text) {
    auto scenario = std::make_shared<LightingScenarioData>();
    try {
        const Json json = ParseJson(text);
        if (!json.is_object()) return nullptr;
        auto arrayAt = [&](const char* key) {
            return json.contains(key) && json[key].is_array() ? json[key] : Json::array();
        };
        scenario->maps.resize(arrayAt("lightmaps").size());
        for (const Json& each : arrayAt("lightmapsShadow"))
            scenario->hasShadow.push_back(!each.is_null() && each != "");
    } catch (const std::exception& error) {
        Log::Error(std::string("a light map's text can't be read: ") + error.what());
        return nullptr;
    }
    for (const std::string& error : FromJson(text, *scenario, false))
        Log::Error("a light map's text: " + error);
    return scenario;
}

} // namespace game
