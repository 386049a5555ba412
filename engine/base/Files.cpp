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
    struct stat fileInfo{};
    if (fstat(file, &fileInfo) == 0 && S_ISREG(fileInfo.st_mode))
        bytes.reserve(static_cast<size_t>(fileInfo.st_size) + 1);
    ssize_t readCount = 0;
    char buffer[65536];
    while ((readCount = read(file, buffer, sizeof buffer)) != 0) {
        if (readCount < 0 && errno == EINTR) continue;
        if (readCount < 0) break;
        bytes.append(buffer, static_cast<size_t>(readCount));
    }
    close(file);
    if (readCount < 0) return std::nullopt;
    return bytes;
}

bool WriteFile(const std::string& path, std::string_view bytes, bool isReadableByOwnerOnly) {
    std::string newPath = path + ".new";
    unlink(newPath.c_str()); // left by a process that was killed
    int file =
        open(newPath.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, isReadableByOwnerOnly ? 0600 : 0666);
    bool succeeded = file >= 0;
    while (succeeded && !bytes.empty()) {
        ssize_t writtenCount = write(file, bytes.data(), bytes.size());
        if (writtenCount > 0)
            bytes.remove_prefix(static_cast<size_t>(writtenCount));
        else
            succeeded = writtenCount < 0 && errno == EINTR;
    }
    // Without this, a power cut can leave an empty file in place of the old one on some file systems.
    succeeded = succeeded && fdatasync(file) == 0;
    int error = errno;
    if (file >= 0 && close(file) != 0 && succeeded) {
        succeeded = false;
        error = errno;
    }
    if (succeeded && rename(newPath.c_str(), path.c_str()) != 0) {
        succeeded = false;
        error = errno;
    }
    if (succeeded) {
        FlushFolderOf(path);
        return true;
    }
    unlink(newPath.c_str());
    Log::Error(path + " can't be written: " + std::strerror(error));
    return false;
}

void FlushFolderOf(const std::string& path) {
    const size_t slash = path.rfind('/');
    const std::string folder = slash == std::string::npos ? "." : path.substr(0, slash + 1);
    const int folderHandle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folderHandle < 0) return;
    fsync(folderHandle); // may fail on file systems that don't need it
    close(folderHandle);
}

} // namespace engine
