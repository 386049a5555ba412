#include "engine/base/Files.h"

#include <cerrno>
#include <cstring>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/base/Log.h"

namespace engine {

std::string PlainName(std::string_view path) {
    std::string_view name = path.substr(path.rfind('/') + 1); // the whole path if it has no "/"
    return std::string(name.substr(0, name.rfind('.')));
}

std::optional<std::string> ReadFile(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    std::string bytes;
    struct stat info{};
    if (fstat(file, &info) == 0 && S_ISREG(info.st_mode))
        bytes.reserve(static_cast<size_t>(info.st_size) + 1);
    ssize_t got = 0;
    char part[65536];
    while ((got = read(file, part, sizeof part)) != 0) {
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) break;
        bytes.append(part, static_cast<size_t>(got));
    }
    close(file);
    if (got < 0) return std::nullopt;
    return bytes;
}

bool WriteFile(const std::string& path, std::string_view bytes, bool ownerOnly) {
    std::string beside = path + ".new";
    unlink(beside.c_str()); // left by a process that was killed
    int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, ownerOnly ? 0600 : 0666);
    bool whole = file >= 0;
    while (whole && !bytes.empty()) {
        ssize_t put = write(file, bytes.data(), bytes.size());
        if (put > 0)
            bytes.remove_prefix(static_cast<size_t>(put));
        else
            whole = put < 0 && errno == EINTR;
    }
    // Without this, a power cut can leave an empty file in place of the old one on some file systems.
    whole = whole && fdatasync(file) == 0;
    int error = errno;
    if (file >= 0 && close(file) != 0 && whole) {
        whole = false;
        error = errno;
    }
    if (whole && rename(beside.c_str(), path.c_str()) != 0) {
        whole = false;
        error = errno;
    }
    if (whole) {
        FlushFolderOf(path);
        return true;
    }
    unlink(beside.c_str());
    Log::Error(path + " can't be written: " + std::strerror(error));
    return false;
}

void FlushFolderOf(const std::string& path) {
    const size_t end = path.rfind('/');
    const std::string folder = end == std::string::npos ? "." : path.substr(0, end + 1);
    const int file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0) return;
    fsync(file); // may fail on file systems that don't need it
    close(file);
}

} // namespace engine
