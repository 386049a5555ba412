// Counts how often the current thread waits for the disk, and records what a power cut could undo. Replaces
// functions of the C library, so only one file of a program may include it.
#pragma once

#include <atomic>
#include <filesystem>
#include <map>
#include <mutex>
#include <set>
#include <string>

#include <fcntl.h>
#include <sys/syscall.h>
#include <unistd.h>

static thread_local int diskWaits = 0;
static std::atomic<int> diskTakes = 0; // milliseconds by which each wait is prolonged

// Records which changes are safe from a power cut.
class Disk {
  public:
    // Returns whether a power cut could undo the file's creation: its folder wasn't flushed since then.
    static bool MayForget(const std::string& path) {
        std::lock_guard lock(mutex);
        return names.contains(path);
    }
    static int Syncs(const std::string& path) { // how often the file was flushed
        std::lock_guard lock(mutex);
        return syncs[path];
    }
    static void Named(const std::string& path) {
        std::lock_guard lock(mutex);
        names.insert(path);
    }
    static void Synced(int file) {
        std::error_code none;
        const auto path = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file), none);
        std::lock_guard lock(mutex);
        ++syncs[path];
        std::erase_if(names, [&](const std::string& name) {
            return std::filesystem::path(name).parent_path() == path;
        });
    }

  private:
    static inline std::mutex mutex;
    static inline std::set<std::string> names;
    static inline std::map<std::string, int> syncs;
};

extern "C" int fdatasync(int file) {
    ++diskWaits;
    usleep(diskTakes * 1000);
    Disk::Synced(file);
    return static_cast<int>(syscall(SYS_fdatasync, file));
}
extern "C" int fsync(int file) {
    ++diskWaits;
    usleep(diskTakes * 1000);
    Disk::Synced(file);
    return static_cast<int>(syscall(SYS_fsync, file));
}
extern "C" int rename(const char* from, const char* to) noexcept {
    const auto result = static_cast<int>(syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
    if (result == 0) Disk::Named(to);
    return result;
}
