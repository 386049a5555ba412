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
    auto name = [](const std::shared_ptr<Texture>& texture) {
        return texture ? texture->location.substr(texture->location.rfind('/') + 1) : std::string();
    };
    for (const LightMap& map : maps) {
        lightmapsNames.push_back(name(map.color));
        lightmapsDirNames.push_back(name(map.direction));
        lightmapsShadowNames.push_back(name(map.shadowMask));
    }
}

std::shared_ptr<LightingScenarioData> LightingScenarioData::Read(const std::string& text) {
    auto scenario = std::make_shared<LightingScenarioData>();
    try {
        const Json file = ParseJson(text);
        if (!file.is_object()) return nullptr;
        auto list = [&](const char* name) {
            return file.contains(name) && file[name].is_array() ? file[name] : Json::array();
        };
        scenario->maps.resize(list("lightmaps").size());
        for (const Json& each : list("lightmapsShadow"))
            scenario->hasShadow.push_back(!each.is_null() && each != "");
    } catch (const std::exception& fault) {
        Log::Error(std::string("a light map's text can't be read: ") + fault.what());
        return nullptr;
    }
    for (const std::string& fault : FromJson(text, *scenario, false))
        Log::Error("a light map's text: " + fault);
    return scenario;
}

} // namespace game
