#include "engine/assets/Fetching.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "engine/services/Application.h"
#include "engine/services/Web.h"

namespace engine {

namespace {

constexpr size_t kMaxParallelDownloads = 10;
constexpr int kMaxRetries = 10;
constexpr float kRetrySeconds = 0.5f; // pause before a retry

struct FetchingState {
    std::string serverAddress;
    // The paths that are being written, as two downloads may include the same file.
    std::set<std::string> busyPaths;
};

int64_t FileSize(const std::string& path) {
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    return error ? -1 : static_cast<int64_t>(size);
}

std::string AddressOf(const PackedFile& file) {
    std::string address = Runtime::Current().Part<FetchingState>().serverAddress;
    for (const auto& pathPart : std::filesystem::path(file.file))
        address += (address.ends_with('/') ? "" : "/") + Web::Escape(pathPart.string());
    return address;
}

} // namespace

void Fetching::SetServerAddress(const std::string& address) {
    Runtime::Current().Part<FetchingState>().serverAddress = address;
}

std::string Fetching::StoragePathOf(const PackedFile& file) {
    const bool hasValidHash =
        file.hash.size() == 64 && file.hash.find_first_not_of("0123456789abcdef") == std::string::npos;
    return hasValidHash ? Application::DataFolder() + "/fetched/" + file.hash : "";
}

std::shared_ptr<Fetching> Fetching::Begin(const std::vector<PackedFile>& files, Listener listener) {
    auto fetching = std::make_shared<Fetching>();
    for (const PackedFile& file : files) fetching->files_.push_back({file, nullptr, 0, false});
    fetching->listener_ = std::move(listener);
    Routines::Current().StartFree(FetchAllFiles(fetching));
    return fetching;
}

bool Fetching::HasAll() const {
    return std::ranges::all_of(files_, [](const File& file) { return file.isDownloaded; });
}

int64_t Fetching::BytesDone() const {
    int64_t bytes = 0;
    for (const File& file : files_)
        bytes += file.isDownloaded
                     ? file.packedFile.size
                     : std::min(file.packedFile.size,
                                file.earlierBytes + (file.download ? file.download->BytesDone() : 0));
    return bytes;
}

Routine Fetching::FetchAllFiles(std::shared_ptr<Fetching> self) {
    std::vector<RoutineHandle> runningDownloads;
    size_t nextFileIndex = 0;
    do {
        co_await NextFrame();
        std::erase_if(runningDownloads, [](const RoutineHandle& download) { return !download.Running(); });
        for (; nextFileIndex < self->files_.size() && runningDownloads.size() < kMaxParallelDownloads;
             ++nextFileIndex)
            runningDownloads.push_back(
                Routines::Current().StartFree(FetchFile(self, self->files_[nextFileIndex])));
    } while (!runningDownloads.empty() || nextFileIndex < self->files_.size());
    self->isBusy_ = false;
}

Routine Fetching::FetchFile(std::shared_ptr<Fetching> self, File& file) {
    const PackedFile& packedFile = file.packedFile;
    const Listener& listener = self->listener_;
    if (listener.onFile) Guarded("a download", nullptr, [&] { listener.onFile(packedFile.location); });

    const std::string storagePath = Fetching::StoragePathOf(packedFile),
                      unfinishedPath = storagePath + ".part";
    std::string errorMessage;
    if (Runtime::Current().Part<FetchingState>().serverAddress.empty())
        errorMessage = "there is no server to fetch it from";
    if (storagePath.empty()) errorMessage = "its hash is missing in the package's list";
    std::error_code spaceError;
    const auto freeBytes = std::filesystem::space(Application::DataFolder(), spaceError).available;
    if (packedFile.size < 0 ||
        (!spaceError && static_cast<uint64_t>(packedFile.size) > freeBytes + FileSize(unfinishedPath) + 1))
        errorMessage = "there is no room for its " + std::to_string(packedFile.size) + " bytes";
    auto& busyPaths = Runtime::Current().Part<FetchingState>().busyPaths;
    while (errorMessage.empty() && !busyPaths.insert(storagePath).second) co_await NextFrame();
    const bool hasClaimedPath = errorMessage.empty();
    file.isDownloaded = hasClaimedPath && FileSize(storagePath) >= 0;
    for (int attempt = 0; errorMessage.empty() && !file.isDownloaded; ++attempt) {
        std::error_code fileError;
        std::filesystem::create_directories(std::filesystem::path(unfinishedPath).parent_path(), fileError);
        file.earlierBytes = std::max<int64_t>(0, FileSize(unfinishedPath));
        file.download =
            Web::Download(AddressOf(packedFile), unfinishedPath, {},
                          {.safely = true, .length = packedFile.size, .digest = "SHA256 " + packedFile.hash});
        co_await file.download;
        const WebAnswer answer = file.download->Answer();
        if (answer.ok) std::filesystem::rename(unfinishedPath, storagePath, fileError);
        file.isDownloaded = answer.ok && !fileError;
        file.earlierBytes = std::max<int64_t>(0, FileSize(unfinishedPath));
        file.download = nullptr;
        if (file.isDownloaded) break;
        if (attempt == kMaxRetries)
            errorMessage = answer.ok ? fileError.message() : answer.error;
        else
            co_await RealSeconds(kRetrySeconds);
    }
    if (hasClaimedPath) busyPaths.erase(storagePath);
    if (!errorMessage.empty() && listener.onError)
        Guarded("a failed download", nullptr, [&] { listener.onError(packedFile.location, errorMessage); });
}

} // namespace engine
