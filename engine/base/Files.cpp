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
    int fileHandle = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (fileHandle < 0) return std::nullopt;
    std::string bytes;
    struct stat fileInfo{};
    if (fstat(fileHandle, &fileInfo) == 0 && S_ISREG(fileInfo.st_mode))
        bytes.reserve(static_cast<size_t>(fileInfo.st_size) + 1);
    ssize_t bytesRead = 0;
    char buffer[65536];
    while ((bytesRead = read(fileHandle, buffer, sizeof buffer)) != 0) {
        if (bytesRead < 0 && errno == EINTR) continue;
        if (bytesRead < 0) break;
        bytes.append(buffer, static_cast<size_t>(bytesRead));
    }
    close(fileHandle);
    if (bytesRead < 0) return std::nullopt;
    return bytes;
}

bool WriteFile(const std::string& path, std::string_view bytes, bool isReadableByOwnerOnly) {
    std::string newPath = path + ".new";
    unlink(newPath.c_str()); // left by a process that was killed
    int fileHandle =
        open(newPath.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, isReadableByOwnerOnly ? 0600 : 0666);
    bool succeeded = fileHandle >= 0;
    while (succeeded && !bytes.empty()) {
        ssize_t bytesWritten = write(fileHandle, bytes.data(), bytes.size());
        if (bytesWritten > 0)
            bytes.remove_prefix(static_cast<size_t>(bytesWritten));
        else
            succeeded = bytesWritten < 0 && errno == EINTR;
    }
    // Without this, a power cut can leave an empty file in place of the old one on some file systems.
    succeeded = succeeded && fdatasync(fileHandle) == 0;
    int errorNumber = errno;
    if (fileHandle >= 0 && close(fileHandle) != 0 && succeeded) {
        succeeded = false;
        errorNumber = errno;
    }
    if (succeeded && rename(newPath.c_str(), path.c_str()) != 0) {
        succeeded = false;
        errorNumber = errno;
    }
    if (succeeded) {
        FlushFolderOf(path);
        return true;
    }
    unlink(newPath.c_str());
    Log::Error(path + " can't be written: " + std::strerror(errorNumber));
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
