#include "game/data/DataFiles.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <regex>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "game/core/GameDebug.h"
#include "game/resources/updates/ResHotUpdate.h"

namespace game::DataFiles {

namespace fs = std::filesystem;

namespace {
constexpr const char* kLogSuffixes[] = {"-journal", "-wal", "-shm"};
} // namespace

std::string PathOf(const std::string& file) {
    return Application::DataFolder() + "/" + file;
}
bool Exists(const std::string& file) {
    return fs::exists(PathOf(file));
}

bool IsEmpty(const std::string& path) {
    std::error_code none;
    return fs::file_size(path, none) == 0 && !none;
}

std::string ClaimFolder(const std::string& folder) {
    constexpr const char* kClosed = "folder_closed";
    try {
        Application::SetDataFolder(folder);
    } catch (const fs::filesystem_error&) {
        return kClosed;
    }
    auto isClosed = [](const std::string& path) {
        return access(path.c_str(), W_OK) != 0 && errno != ENOENT;
    };
    if (isClosed(Application::DataFolder())) return kClosed;
    for (const std::string& player : {PathOf(kPlayer), PathOf(kLegacyPlayer)}) {
        if (isClosed(player)) return kClosed; // can't be written, for example because root has created it
        for (const char* suffix : kLogSuffixes)
            if (isClosed(player + suffix)) return kClosed;
    }

    const int file = open(Application::DataFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const bool isTaken = file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    return isTaken ? "folder_taken" : ""; // `file` is never closed, to keep the lock
}

void RemoveOldConfigurations() {
    static const std::regex known(R"(Config(_lock\d+)?\.db)");
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(Application::DataFolder()))
        if (std::string name = entry.path().filename();
            entry.is_regular_file(none) && std::regex_match(name, known) && name != kConfiguration)
            fs::remove(entry.path());
}

void CopyFromPackage(const std::string& file) {
    GameDebug::Log("准备拷贝数据库", file, PathOf(file));
    if (Exists(file)) return;
    std::optional<std::string> bytes = ReadFile(ResHotUpdate::PlaceOf(file));
    if (!bytes || bytes->empty()) return;
    if (!WriteFile(PathOf(file), *bytes)) throw std::runtime_error(file + " can't be copied");
}

std::string PrepareConfiguration() {
    const std::string localCopy = PathOf(kConfiguration), packaged = ResHotUpdate::PlaceOf(kConfiguration);
    const bool isUpdated = packaged != Application::PackagedFolder() + "/" + kConfiguration;
    const bool isRefreshed =
        isUpdated || (Settings::Has("database.refresh") && Settings::Text("database.refresh") == "true");
    const bool isHere = Exists(kConfiguration);
    if (isHere && !isRefreshed) return localCopy;
    const std::string newest = ReadFile(packaged).value_or("");
    // At most starts, the two files are equal and nothing needs to be written.
    if (isHere && ReadFile(localCopy) == newest) return localCopy;
    if (newest.empty())
        throw std::runtime_error(std::string(kConfiguration) + " is missing in " +
                                 Application::PackagedFolder());
    Remove(localCopy);
    return WriteFile(localCopy, newest) ? localCopy : packaged; // the disk may be full
}

void Remove(const std::string& path) {
    fs::remove(path);
    RemoveLogs(path);
}

void RemoveLogs(const std::string& path) {
    for (const char* suffix : kLogSuffixes) fs::remove(path + suffix);
}

void MakeRoomFor(const std::string& path) {
    auto check = [](const std::string& name) {
        // With an error code, `status` doesn't throw for a symbolic link to itself. The link is put aside,
        // too.
        std::error_code none;
        const fs::file_type type = fs::status(name, none).type();
        if (type != fs::file_type::regular && type != fs::file_type::not_found) PutAside(name);
    };
    check(path);
    for (const char* suffix : kLogSuffixes) check(path + suffix);
}

void PutAside(const std::string& path) {
    std::string aside;
    for (int n = 1; aside.empty() || fs::exists(aside); ++n) aside = path + ".unreadable" + std::to_string(n);
    fs::rename(path, aside);
    for (const char* suffix : kLogSuffixes)
        if (fs::exists(path + suffix)) fs::rename(path + suffix, aside + suffix);
    Log::Error(path + " can't be read; it is kept as " + aside + ", and a new file is created");
}

void RemoveDamagedFiles() {
    static const std::regex known(
        R"((Data_lock(146)?\.db|(preferences|protected)\.json)\.(unreadable|damaged)\d*(-journal|-wal|-shm)?)");
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(Application::DataFolder(), none))
        if (entry.is_regular_file(none) && std::regex_match(entry.path().filename().string(), known))
            fs::remove(entry.path(), none);
}

} // namespace game::DataFiles
