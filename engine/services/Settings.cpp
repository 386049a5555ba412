#include "engine/services/Settings.h"

#include <cstdlib>
#include <map>
#include <mutex>

#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace engine {

namespace {

using Values = std::map<std::string, std::string, std::less<>>;

void ReadInto(Values& values, const std::string& path) {
    std::optional<std::string> text = ReadFile(path);
    if (!text) return Log::Error("the settings " + path + " can't be read");
    try {
        const auto all = nlohmann::json::parse(*text, nullptr, true, true); // with comments
        for (const auto& [name, value] : all.items())
            values[name] = value.is_string() ? value.get<std::string>() : value.dump();
    } catch (const nlohmann::json::exception& error) {
        Log::Error("the settings " + path + " are damaged: " + error.what());
    }
}

Values Written() {
    Values values;
    ReadInto(values, "app/settings.json");
    if (const char* more = std::getenv("PELLORY_SETTINGS")) ReadInto(values, more);
    return values;
}

struct Store {
    std::mutex mutex; // workers ask too
    Values values = Written();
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
    store.values = Written();
}

} // namespace engine
