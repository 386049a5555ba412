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

std::string PathOf(const std::string& fileName) {
    return Application::DataFolder() + "/" + fileName;
}
bool Exists(const std::string& fileName) {
    return fs::exists(PathOf(fileName));
}

bool IsEmpty(const std::string& path) {
    std::error_code error;
    return fs::file_size(path, error) == 0 && !error;
}

std::string ClaimFolder(const std::string& folder) {
    constexpr const char* kNotWritableKey = "folder_closed";
    try {
        Application::SetDataFolder(folder);
    } catch (const fs::filesystem_error&) {
        return kNotWritableKey;
    }
    auto isUnwritable = [](const std::string& path) {
        return access(path.c_str(), W_OK) != 0 && errno != ENOENT;
    };
    if (isUnwritable(Application::DataFolder())) return kNotWritableKey;
    for (const std::string& playerPath : {PathOf(kPlayer), PathOf(kLegacyPlayer)}) {
        if (isUnwritable(playerPath))
            return kNotWritableKey; // can't be written, for example because root has created it
        for (const char* suffix : kLogSuffixes)
            if (isUnwritable(playerPath + suffix)) return kNotWritableKey;
    }

    const int folderHandle = open(Application::DataFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const bool isLocked =
        folderHandle >= 0 && flock(folderHandle, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    return isLocked ? "folder_taken" : ""; // `folderHandle` is never closed, to keep the lock
}

void RemoveOldConfigurations() {
    static const std::regex configurationPattern(R"(Config(_lock\d+)?\.db)");
    std::error_code ignored;
    for (const auto& entry : fs::directory_iterator(Application::DataFolder()))
        if (std::string name = entry.path().filename(); entry.is_regular_file(ignored) &&
                                                        std::regex_match(name, configurationPattern) &&
                                                        name != kConfiguration)
            fs::remove(entry.path());
}

void CopyFromPackage(const std::string& fileName) {
    GameDebug::Log("准备拷贝数据库", fileName, PathOf(fileName));
    if (Exists(fileName)) return;
    std::optional<std::string> bytes = ReadFile(ResHotUpdate::PathOf(fileName));
    if (!bytes || bytes->empty()) return;
    if (!WriteFile(PathOf(fileName), *bytes)) throw std::runtime_error(fileName + " can't be copied");
}

std::string PrepareConfiguration() {
    const std::string localPath = PathOf(kConfiguration), packagedPath = ResHotUpdate::PathOf(kConfiguration);
    const bool isFromUpdate = packagedPath != Application::PackagedFolder() + "/" + kConfiguration;
    const bool isRefreshNeeded =
        isFromUpdate || (Settings::Has("database.refresh") && Settings::Text("database.refresh") == "true");
    const bool hasCopy = Exists(kConfiguration);
    if (hasCopy && !isRefreshNeeded) return localPath;
    const std::string packagedBytes = ReadFile(packagedPath).value_or("");
    // At most starts, the two files are equal and nothing needs to be written.
    if (hasCopy && ReadFile(localPath) == packagedBytes) return localPath;
    if (packagedBytes.empty())
        throw std::runtime_error(std::string(kConfiguration) + " is missing in " +
                                 Application::PackagedFolder());
    Remove(localPath);
    return WriteFile(localPath, packagedBytes) ? localPath : packagedPath; // the disk may be full
}

void Remove(const std::string& path) {
    fs::remove(path);
    RemoveLogs(path);
}

void RemoveLogs(const std::string& path) {
    for (const char* suffix : kLogSuffixes) fs::remove(path + suffix);
}

void MakeRoomFor(const std::string& path) {
    auto putAsideUnlessFile = [](const std::string& filePath) {
        // With an error code, `status` doesn't throw for a symbolic link to itself. The link is put aside,
        // too.
        std::error_code ignored;
        const fs::file_type type = fs::status(filePath, ignored).type();
        if (type != fs::file_type::regular && type != fs::file_type::not_found) PutAside(filePath);
    };
    putAsideUnlessFile(path);
    for (const char* suffix : kLogSuffixes) putAsideUnlessFile(path + suffix);
}

void PutAside(const std::string& path) {
    std::string newPath;
    for (int number = 1; newPath.empty() || fs::exists(newPath); ++number)
        newPath = path + ".unreadable" + std::to_string(number);
    fs::rename(path, newPath);
    for (const char* suffix : kLogSuffixes)
        if (fs::exists(path + suffix)) fs::rename(path + suffix, newPath + suffix);
    Log::Error(path + " can't be read; it is kept as " + newPath + ", and a new file is created");
}

void RemoveDamagedFiles() {
    static const std::regex damagedFilePattern(
        R"((Data_lock(146)?\.db|(preferences|protected)\.json)\.(unreadable|damaged)\d*(-journal|-wal|-shm)?)");
    std::error_code ignored;
    for (const auto& entry : fs::directory_iterator(Application::DataFolder(), ignored))
        if (entry.is_regular_file(ignored) &&
            std::regex_match(entry.path().filename().string(), damagedFilePattern))
            fs::remove(entry.path(), ignored);
}

} // namespace game::DataFiles
