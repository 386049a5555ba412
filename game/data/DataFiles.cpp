#include "game/data/DataFiles.h"

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "game/core/GameDebug.h"

namespace game::DataFiles {

namespace fs = std::filesystem;
using engine::Application;
using engine::Settings;

namespace {
constexpr const char* kBesides[] = {"-journal", "-wal", "-shm"};
}

std::string PathOf(const std::string& file) {
    return Application::DataFolder() + "/" + file;
}
bool Exists(const std::string& file) {
    return fs::exists(PathOf(file));
}

void RemoveOldConfigurations() {
    for (const auto& entry : fs::directory_iterator(Application::DataFolder()))
        if (std::string name = entry.path().filename();
            entry.is_regular_file() && name.starts_with("Config") && !name.ends_with(kConfiguration))
            fs::remove(entry.path());
}

void CopyFromPackage(const std::string& file) {
    GameDebug::Log("准备拷贝数据库", file, PathOf(file));
    if (Exists(file)) return;
    std::optional<std::string> bytes = engine::ReadFile(Application::PackagedFolder() + "/" + file);
    if (!bytes || bytes->empty()) return;
    if (!engine::WriteFile(PathOf(file), *bytes)) throw std::runtime_error(file + " can't be copied");
}

void CopyConfiguration() {
    if (Settings::Has("database.refresh") && Settings::Text("database.refresh") == "true")
        Remove(PathOf(kConfiguration));
    CopyFromPackage(kConfiguration);
    if (!Exists(kConfiguration))
        throw std::runtime_error(std::string(kConfiguration) + " is missing in " +
                                 Application::PackagedFolder());
}

void Remove(const std::string& path) {
    fs::remove(path);
    RemoveBesides(path);
}

void RemoveBesides(const std::string& path) {
    for (const char* beside : kBesides) fs::remove(path + beside);
}

void PutAside(const std::string& path) {
    std::string aside;
    for (int n = 1; aside.empty() || fs::exists(aside); ++n) aside = path + ".unreadable" + std::to_string(n);
    fs::rename(path, aside);
    for (const char* beside : kBesides)
        if (fs::exists(path + beside)) fs::rename(path + beside, aside + beside);
    engine::Log::Error("the player's file " + path + " can't be read; it is kept as " + aside +
                       ", and a new one begins");
}

} // namespace game::DataFiles
