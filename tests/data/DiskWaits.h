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
static std::atomic<int> diskDelayMilliseconds = 0; // added to each wait

// Records which changes are safe from a power cut.
class Disk {
  public:
    // Returns whether a power cut could undo the file's creation: its folder wasn't flushed since then.
    static bool MayForget(const std::string& path) {
        std::lock_guard lock(mutex);
        return unsyncedPaths.contains(path);
    }
    static int Syncs(const std::string& path) { // how often the file was flushed
        std::lock_guard lock(mutex);
        return syncCounts[path];
    }
    static void OnRenamed(const std::string& path) {
        std::lock_guard lock(mutex);
        unsyncedPaths.insert(path);
    }
    static void OnSynced(int descriptor) {
        std::error_code ignored;
        const auto path =
            std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(descriptor), ignored);
        std::lock_guard lock(mutex);
        ++syncCounts[path];
        std::erase_if(unsyncedPaths, [&](const std::string& unsyncedPath) {
            return std::filesystem::path(unsyncedPath).parent_path() == path;
        });
    }

  private:
    static inline std::mutex mutex;
    static inline std::set<std::string> unsyncedPaths;
    static inline std::map<std::string, int> syncCounts;
};

extern "C" int fdatasync(int descriptor) {
    ++diskWaits;
    usleep(diskDelayMilliseconds * 1000);
    Disk::OnSynced(descriptor);
    return static_cast<int>(syscall(SYS_fdatasync, descriptor));
}
extern "C" int fsync(int descriptor) {
    ++diskWaits;
    usleep(diskDelayMilliseconds * 1000);
    Disk::OnSynced(descriptor);
    return static_cast<int>(syscall(SYS_fsync, descriptor));
}
extern "C" int rename(const char* from, const char* to) noexcept {
    const auto result = static_cast<int>(syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
    if (result == 0) Disk::OnRenamed(to);
    return result;
}
