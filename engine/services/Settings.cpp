#include "engine/services/Settings.h"

#include <cstdlib>
#include <map>
#include <mutex>
#include <regex>

#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"

namespace engine {

namespace {

constexpr const char* kDefaultsFile = "app/settings.json"; // has all valid names

using Values = std::map<std::string, std::string, std::less<>>;

// Returns what is wrong with a setting, or an empty string. Without this check, a misspelled value would
// silently act like the default.
std::string SettingError(const std::string& name, const std::string& value, const Values& defaults) {
    static const std::map<std::string, std::string> kAllowedValues = {
        {"network", "auto|none|mobile|local"},
        {"signin", "google|apple|facebook|stored"},
        {"assets.mode", "offline|host"},
        {"log", "off|errors|all"},
        {"developer", "0|1"},
        {"web.patience", "[0-9]+"}};
    if (const auto allowedValues = kAllowedValues.find(name); allowedValues != kAllowedValues.end())
        return std::regex_match(value, std::regex(allowedValues->second))
                   ? ""
                   : "\"" + name + "\" can be " + allowedValues->second + ", not " + value;
    return defaults.empty() || defaults.contains(name) ? ""
                                                       : "there is no \"" + name + "\" in " + kDefaultsFile;
}

void ReadSettings(Values& values, const std::string& path) {
    const std::optional<std::string> fileText = ReadFile(path);
    if (!fileText) return Log::Error("the settings " + path + " can't be read");
    const Values defaults = values;
    try {
        const Json json = ParseJson(*fileText);
        for (const auto& [name, value] : json.items()) {
            const std::string valueText = value.is_string() ? value.get<std::string>() : value.dump();
            const std::string problem = SettingError(name, valueText, defaults);
            if (problem.empty())
                values[name] = valueText;
            else
                Log::Error("the settings " + path + ":" + std::to_string(LineOf(*fileText, json, value)) +
                           ": " + problem);
        }
    } catch (const std::runtime_error& error) {
        Log::Error("the settings " + path + ":" + error.what());
    }
}

Values ReadAllSettings() {
    Values values;
    ReadSettings(values, kDefaultsFile);
    if (const char* extraFile = std::getenv("PELLORY_SETTINGS"); extraFile && *extraFile)
        ReadSettings(values, extraFile);
    return values;
}

struct Store {
    std::mutex mutex; // background threads read settings, too
    Values values = ReadAllSettings();
};

Store& CurrentSettings() {
    static Store store;
    return store;
}

} // namespace

bool Settings::Has(std::string_view name) {
    Store& store = CurrentSettings();
    std::lock_guard lock(store.mutex);
    return store.values.contains(name);
}

std::string Settings::Text(std::string_view name) {
    Store& store = CurrentSettings();
    {
        std::lock_guard lock(store.mutex);
        if (auto found = store.values.find(name); found != store.values.end()) return found->second;
    }
    Log::Error("the setting " + std::string(name) + " is missing");
    return {};
}

int Settings::Int(std::string_view name) {
    return std::atoi(Text(name).c_str());
}

void Settings::Set(std::string_view name, std::string_view value) {
    Store& store = CurrentSettings();
    std::lock_guard lock(store.mutex);
    store.values[std::string(name)] = value;
}

void Settings::Reset() {
    Store& store = CurrentSettings();
    std::lock_guard lock(store.mutex);
    store.values = ReadAllSettings();
}

} // namespace engine
