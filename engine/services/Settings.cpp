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

constexpr const char* kDefaults = "app/settings.json"; // has all valid names

using Values = std::map<std::string, std::string, std::less<>>;

// Returns what is wrong with a setting, or an empty string. Without this check, a misspelled value would
// silently act like the default.
std::string FaultOf(const std::string& name, const std::string& value, const Values& defaults) {
    static const std::map<std::string, std::string> kWords = {{"network", "auto|none|mobile|local"},
                                                              {"signin", "google|apple|facebook|stored"},
                                                              {"assets.mode", "offline|host"},
                                                              {"log", "off|errors|all"},
                                                              {"developer", "0|1"},
                                                              {"web.patience", "[0-9]+"}};
    if (const auto words = kWords.find(name); words != kWords.end())
        return std::regex_match(value, std::regex(words->second))
                   ? ""
                   : "\"" + name + "\" can be " + words->second + ", not " + value;
    return defaults.empty() || defaults.contains(name) ? "" : "there is no \"" + name + "\" in " + kDefaults;
}

void ReadInto(Values& values, const std::string& path) {
    const std::optional<std::string> written = ReadFile(path);
    if (!written) return Log::Error("the settings " + path + " can't be read");
    const Values defaults = values;
    try {
        const Json all = ParseJson(*written);
        for (const auto& [name, value] : all.items()) {
            const std::string text = value.is_string() ? value.get<std::string>() : value.dump();
            const std::string fault = FaultOf(name, text, defaults);
            if (fault.empty())
                values[name] = text;
            else
                Log::Error("the settings " + path + ":" + std::to_string(LineOf(*written, all, value)) +
                           ": " + fault);
        }
    } catch (const std::runtime_error& error) {
        Log::Error("the settings " + path + ":" + error.what());
    }
}

Values ReadAll() {
    Values values;
    ReadInto(values, kDefaults);
    if (const char* more = std::getenv("PELLORY_SETTINGS"); more && *more) ReadInto(values, more);
    return values;
}

struct Store {
    std::mutex mutex; // background threads read settings, too
    Values values = ReadAll();
};

Store& TheStore() {
    static Store store;
    return store;
}

} // namespace

bool Settings::Has(std::string_view name) {
    Store& store = TheStore();
    std::lock_guard lock(store.mutex);
    return store.values.contains(name);
}

std::string Settings::Text(std::string_view name) {
    Store& store = TheStore();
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
    Store& store = TheStore();
    std::lock_guard lock(store.mutex);
    store.values[std::string(name)] = value;
}

void Settings::Reset() {
    Store& store = TheStore();
    std::lock_guard lock(store.mutex);
    store.values = ReadAll();
}

} // namespace engine
