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

constexpr size_t kAtOnce = 10;
constexpr int kRetries = 10;
constexpr float kPause = 0.5f; // seconds before a retry

struct Source {
    std::string address;
    std::set<std::string> busy; // paths that are being written, as two downloads may include the same file
};

int64_t SizeOf(const std::string& path) {
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    return error ? -1 : static_cast<int64_t>(size);
}

std::string AddressOf(const PackedFile& file) {
    std::string address = Runtime::Current().Part<Source>().address;
    for (const auto& part : std::filesystem::path(file.file))
        address += (address.ends_with('/') ? "" : "/") + Web::Escape(part.string());
    return address;
}

} // namespace

void Fetching::From(const std::string& address) {
    Runtime::Current().Part<Source>().address = address;
}

std::string Fetching::PlaceOf(const PackedFile& file) {
    const bool isHash =
        file.hash.size() == 64 && file.hash.find_first_not_of("0123456789abcdef") == std::string::npos;
    return isHash ? Application::DataFolder() + "/fetched/" + file.hash : "";
}

std::shared_ptr<Fetching> Fetching::Begin(const std::vector<PackedFile>& files, Listener listener) {
    auto fetching = std::make_shared<Fetching>();
    for (const PackedFile& file : files) fetching->files_.push_back({file, nullptr, 0, false});
    fetching->listener_ = std::move(listener);
    Routines::Current().StartFree(Run(fetching));
    return fetching;
}

bool Fetching::HasAll() const {
    return std::ranges::all_of(files_, [](const File& file) { return file.isHere; });
}

int64_t Fetching::BytesDone() const {
    int64_t bytes = 0;
    for (const File& file : files_)
        bytes += file.isHere
                     ? file.listed.size
                     : std::min(file.listed.size, file.before + (file.call ? file.call->BytesDone() : 0));
    return bytes;
}

Routine Fetching::Run(std::shared_ptr<Fetching> self) {
    std::vector<RoutineHandle> fetching;
    size_t next = 0;
    do {
        co_await NextFrame();
        std::erase_if(fetching, [](const RoutineHandle& each) { return !each.Running(); });
        for (; next < self->files_.size() && fetching.size() < kAtOnce; ++next)
            fetching.push_back(Routines::Current().StartFree(Fetch(self, self->files_[next])));
    } while (!fetching.empty() || next < self->files_.size());
    self->busy_ = false;
}

Routine Fetching::Fetch(std::shared_ptr<Fetching> self, File& file) {
    const PackedFile& listed = file.listed;
    const Listener& listener = self->listener_;
    if (listener.onFile) Guarded("a download", nullptr, [&] { listener.onFile(listed.location); });

    const std::string path = Fetching::PlaceOf(listed), part = path + ".part";
    std::string fault;
    if (Runtime::Current().Part<Source>().address.empty()) fault = "there is no server to fetch it from";
    if (path.empty()) fault = "its hash is missing in the package's list";
    std::error_code unknown;
    const auto room = std::filesystem::space(Application::DataFolder(), unknown).available;
    if (listed.size < 0 || (!unknown && static_cast<uint64_t>(listed.size) > room + SizeOf(part) + 1))
        fault = "there is no room for its " + std::to_string(listed.size) + " bytes";
    auto& busy = Runtime::Current().Part<Source>().busy;
    while (fault.empty() && !busy.insert(path).second) co_await NextFrame();
    const bool isMine = fault.empty();
    file.isHere = isMine && SizeOf(path) >= 0;
    for (int attempt = 0; fault.empty() && !file.isHere; ++attempt) {
        std::error_code error;
        std::filesystem::create_directories(std::filesystem::path(part).parent_path(), error);
        file.before = std::max<int64_t>(0, SizeOf(part));
        file.call = Web::Download(AddressOf(listed), part, {},
                                  {.safely = true, .length = listed.size, .digest = "SHA256 " + listed.hash});
        co_await file.call;
        const WebAnswer answer = file.call->Answer();
        if (answer.ok) std::filesystem::rename(part, path, error);
        file.isHere = answer.ok && !error;
        file.before = std::max<int64_t>(0, SizeOf(part));
        file.call = nullptr;
        if (file.isHere) break;
        if (attempt == kRetries)
            fault = answer.ok ? error.message() : answer.error;
        else
            co_await RealSeconds(kPause);
    }
    if (isMine) busy.erase(path);
    if (!fault.empty() && listener.onError)
        Guarded("a failed download", nullptr, [&] { listener.onError(listed.location, fault); });
}

} // namespace engine
