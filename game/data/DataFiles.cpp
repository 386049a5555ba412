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
using engine::Application;
using engine::Settings;

namespace {
constexpr const char* kBesides[] = {"-journal", "-wal", "-shm"};

std::string FreeNameFor(const std::string& path) {
    std::string aside;
    for (int n = 1; aside.empty() || fs::exists(aside); ++n) aside = path + ".unreadable" + std::to_string(n);
    return aside;
}

// SQLite's write-ahead log: a head of 32 bytes, then pages with heads of 24. Each head names the log that it
// belongs to, by two numbers, and ends in a sum over all before it. Behind the last change there may be pages
// of an earlier log, or half of one; damage shows in a change of this log that ends in or behind a page that
// doesn't fit.
bool IsWhole(const std::string& log) {
    constexpr size_t kHead = 32, kPageHead = 24;
    if (log.size() <= kHead) return true;
    auto number = [&](size_t at) {
        uint32_t value = 0;
        for (size_t i = 0; i < 4; ++i) value = value << 8 | static_cast<uint8_t>(log[at + i]);
        return value;
    };
    const bool swapped = (number(0) & 1) == 0; // summed up as numbers of a little-endian machine
    uint32_t first = 0, second = 0;
    auto add = [&](size_t from, size_t size) {
        auto summand = [&](size_t at) { return swapped ? __builtin_bswap32(number(at)) : number(at); };
        for (size_t at = from; at < from + size; at += 8) {
            first += summand(at) + second;
            second += summand(at + 4) + first;
        }
    };
    auto fits = [&](size_t at) { return number(at) == first && number(at + 4) == second; };

    add(0, 24);
    const size_t page = number(8);
    if (!fits(24) || page == 0 || page % 8 != 0) return false; // nothing but zeros has a sum that fits
    bool broken = false;
    for (size_t at = kHead; at + kPageHead + page <= log.size(); at += kPageHead + page) {
        auto names = [&](size_t part) { return log.compare(at + 8 + part, 4, log, 16 + part, 4) == 0; };
        const bool ours = names(0) || names(4), endsChange = number(at + 4) != 0;
        add(at, 8);
        add(at + kPageHead, page);
        broken = broken || !names(0) || !names(4) || !fits(at + 16);
        if (broken && ours && endsChange) return false;
    }
    return true;
}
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

std::string TakeFolder(const std::string& folder) {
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
    for (const char* database : {kPlayer, kLegacyPlayer}) // perhaps of a game that root has played
        for (const char* beside : {"", "-journal", "-wal", "-shm"})
            if (isClosed(PathOf(database) + beside)) return kClosed;

    const int file = open(Application::DataFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const bool isTaken = file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    return isTaken ? "folder_taken" : ""; // it stays open, and so locked
}

void RemoveOldConfigurations() {
    static const std::regex known(R"(Config(_lock\d+)?\.db)");
    for (const auto& entry : fs::directory_iterator(Application::DataFolder()))
        if (std::string name = entry.path().filename();
            entry.is_regular_file() && std::regex_match(name, known) && name != kConfiguration)
            fs::remove(entry.path());
}

void CopyFromPackage(const std::string& file) {
    GameDebug::Log("准备拷贝数据库", file, PathOf(file));
    if (Exists(file)) return;
    std::optional<std::string> bytes = engine::ReadFile(ResHotUpdate::PlaceOf(file));
    if (!bytes || bytes->empty()) return;
    if (!engine::WriteFile(PathOf(file), *bytes)) throw std::runtime_error(file + " can't be copied");
}

void CopyConfiguration() {
    const bool isUpdated =
        ResHotUpdate::PlaceOf(kConfiguration) != Application::PackagedFolder() + "/" + kConfiguration;
    const bool isRefreshed =
        isUpdated || (Settings::Has("database.refresh") && Settings::Text("database.refresh") == "true");
    // Most starts find the same one, and needn't wait for the disk.
    if (isRefreshed &&
        engine::ReadFile(PathOf(kConfiguration)) != engine::ReadFile(ResHotUpdate::PlaceOf(kConfiguration)))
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
    const std::string aside = FreeNameFor(path);
    fs::rename(path, aside);
    for (const char* beside : kBesides)
        if (fs::exists(path + beside)) fs::rename(path + beside, aside + beside);
    engine::Log::Error(path + " can't be read; it is kept as " + aside + ", and a new one begins");
}

void KeepDamagedLog(const std::string& path) {
    if (IsWhole(engine::ReadFile(path + "-wal").value_or(""))) return;
    const std::string aside = FreeNameFor(path);
    std::error_code error;
    for (const char* part : {"", "-wal"})
        if (!error && fs::exists(path + part)) fs::copy_file(path + part, aside + part, error);
    if (error) // a full disk keeps nobody from starting
        for (const char* part : {"", "-wal"}) fs::remove(aside + part);
    engine::Log::Error("the log of the player's last changes, " + path +
                       "-wal, is damaged: some of them are lost; it " +
                       (error ? "can't be kept: " + error.message() : "is kept with its file as " + aside));
}

} // namespace game::DataFiles
