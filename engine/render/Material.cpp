#include "engine/render/Material.h"

#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/render/shaders/Shaders.h"

namespace engine {

namespace {

// Reads a file such as
//     { "type": "Material", "shader": "Lit", "blended": true, "_Color": "#FFD0A0", "_Power": 0.5,
//       "_MainTex": "Assets/Textures/Bark" }
std::shared_ptr<Asset> ReadMaterial(const AssetSource& source) {
    using nlohmann::json;
    json settings = json::parse(source.bytes, nullptr, false, true);
    if (!settings.is_object()) throw AssetError("no JSON object");
    auto material = std::make_shared<Material>();
    material->name = PlainName(source.location);
    for (const auto& [key, value] : settings.items()) {
        if (key == "type") continue;
        auto errorWith = [&](const std::string& problem) {
            return AssetError("\"" + key + "\": " + problem);
        };
        if (key == "shader") {
            if (!value.is_string() || !Shaders::Exists(value.get<std::string>()))
                throw errorWith("no such shader");
            material->SetShader(value.get<std::string>());
        } else if (key == "blended" || key == "doubleSided" || key == "throwsShadow" || key == "onSurface") {
            if (!value.is_boolean()) throw errorWith("true or false is wanted");
            bool& flag = key == "blended"       ? material->blended
                         : key == "doubleSided" ? material->doubleSided
                         : key == "onSurface"   ? material->onSurface
                                                : material->throwsShadow;
            flag = value.get<bool>();
        } else if (key == "order") {
            if (!value.is_number_integer()) throw errorWith("a whole number is wanted");
            material->order = value.get<int>();
        } else if (value.is_number()) {
            material->SetFloat(key, value.get<float>());
        } else if (value.is_array() && value.size() <= 4) {
            Vector4 numbers(0);
            for (size_t i = 0; i < value.size(); ++i) {
                if (!value[i].is_number()) throw errorWith("numbers are wanted");
                numbers[static_cast<int>(i)] = value[i].get<float>();
            }
            material->SetVector(key, numbers);
        } else if (value.is_string()) {
            std::string colorOrLocation = value.get<std::string>();
            Color color;
            if (!colorOrLocation.empty() && colorOrLocation[0] == '#') {
                if (!ParseColor(colorOrLocation.c_str(), color))
                    throw errorWith("no colour: " + colorOrLocation);
                material->SetColor(key, color);
            } else {
                auto texture = Assets::Load<Texture>(colorOrLocation);
                if (!texture) throw errorWith("no texture at " + colorOrLocation);
                material->SetTexture(key, texture);
            }
        } else {
            throw errorWith("a number, colour, list of numbers or texture is wanted");
        }
    }
    return material;
}

std::shared_ptr<Asset> MakeMissingMaterial() {
    auto material = std::make_shared<Material>("Unlit");
    material->SetTint({1, 0, 1, 1});
    return material;
}
} // namespace
REGISTER_ASSET(Material, "Material", (".json"), ReadMaterial, MakeMissingMaterial)

Material::Material(std::string shaderName) : shaderName_(std::move(shaderName)) {}

void Material::SetShader(std::string_view name) {
    if (Shaders::Exists(name))
        shaderName_ = name;
    else
        Log::Error("there is no shader \"" + std::string(name) + "\"");
}

void Material::SetVector(std::string_view name, Vector4 value) {
    auto found = vectorsByName_.find(name);
    if (found != vectorsByName_.end())
        found->second = value;
    else
        vectorsByName_.emplace(name, value);
    isLookStale_ = true;
}

void Material::SetFloat(std::string_view name, float value) {
    SetVector(name, Vector4(value, 0, 0, 0));
}
void Material::SetColor(std::string_view name, Color value) {
    SetVector(name, {value.r, value.g, value.b, value.a});
}

void Material::SetTexture(std::string_view name, std::shared_ptr<Texture> texture) {
    texturesByName_[std::string(name)].texture = std::move(texture);
    isLookStale_ = true;
}

void Material::SetTextureScale(std::string_view name, Vector2 scale) {
    Vector4& placement = texturesByName_[std::string(name)].placement;
    placement.x = scale.x;
    placement.y = scale.y;
    isLookStale_ = true;
}

void Material::SetTextureOffset(std::string_view name, Vector2 offset) {
    Vector4& placement = texturesByName_[std::string(name)].placement;
    placement.z = offset.x;
    placement.w = offset.y;
    isLookStale_ = true;
}

bool Material::Has(std::string_view name) const {
    return vectorsByName_.count(name) || texturesByName_.count(name);
}

Vector4 Material::Vector(std::string_view name) const {
    auto found = vectorsByName_.find(name);
    return found == vectorsByName_.end() ? Vector4(0) : found->second;
}

float Material::Float(std::string_view name) const {
    return Vector(name).x;
}

Color Material::ColorOf(std::string_view name) const {
    auto found = vectorsByName_.find(name);
    return found == vectorsByName_.end()
               ? Color()
               : Color{found->second.x, found->second.y, found->second.z, found->second.w};
}

std::shared_ptr<Texture> Material::TextureOf(std::string_view name) const {
    auto found = texturesByName_.find(name);
    return found == texturesByName_.end() ? nullptr : found->second.texture;
}

const Material::Look& Material::CurrentLook() const {
    if (!isLookStale_) return currentLook_;
    isLookStale_ = false;
    currentLook_ = Look();
    currentLook_.tint = ColorOf("_Color");
    if (Has("_EmissionColor")) currentLook_.glow = ColorOf("_EmissionColor");
    if (Has("_Emmision_Toggle")) {
        const float emissionFactor = Float("_Emmision_Toggle");
        currentLook_.glow = {currentLook_.glow.r * emissionFactor, currentLook_.glow.g * emissionFactor,
                             currentLook_.glow.b * emissionFactor, currentLook_.glow.a};
    }
    currentLook_.flash = Float("_Power");
    currentLook_.dissolved = Float("_alpha_amount");
    currentLook_.hole = Vector("_Hole");
    currentLook_.alpha = Float("_Alpha");
    if (Has("_Waves")) currentLook_.waves = Float("_Waves");
    if (auto found = texturesByName_.find("_MainTex"); found != texturesByName_.end())
        currentLook_.texture = found->second;
    return currentLook_;
}

} // namespace engine
