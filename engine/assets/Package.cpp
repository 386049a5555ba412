#include "engine/assets/Package.h"

#include <algorithm>
#include <filesystem>

#include "engine/assets/Fetching.h"
#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"

namespace engine {

std::shared_ptr<Package> Package::Open(const std::string& folder) {
    auto package = std::make_shared<Package>();
    package->folder_ = folder;
    const std::string manifestPath = folder + "/manifest.json";
    const std::optional<std::string> manifestText = ReadFile(manifestPath);
    if (!manifestText) {
        Log::Error("there is no asset package in " + folder);
        return nullptr;
    }
    if (const auto faults = FromJson(*manifestText, package->manifest_); !faults.empty()) {
        Log::Error(manifestPath + ":" + faults.front());
        return nullptr;
    }
    for (const PackedFile& file : package->manifest_.files) {
        if (!StaysInside(file.file)) {
            Log::Error(manifestPath + ": " + file.location + " lies outside the package and is left out");
            continue;
        }
        std::string_view location = file.location;
        package->filesByLocation_[location] = &file;
        size_t nameStart = location.rfind('/') + 1;
        for (size_t dot = location.find('.', nameStart); dot != std::string_view::npos;
             dot = location.find('.', dot + 1))
            package->filesByStem_.emplace(location.substr(0, dot), &file);
    }
    return package;
}

const PackedFile* Package::Find(std::string_view location) const {
    auto found = filesByLocation_.find(location);
    return found == filesByLocation_.end() ? nullptr : found->second;
}

std::vector<const PackedFile*> Package::WithoutExtension(std::string_view location) const {
    std::vector<const PackedFile*> files;
    auto [match, matchesEnd] = filesByStem_.equal_range(location);
    for (; match != matchesEnd; ++match) files.push_back(match->second);
    std::ranges::sort(files); // in the order of the manifest
    return files;
}

bool Package::Has(const PackedFile& file) const {
    const PackedFile* containerFile = file.in.empty() ? &file : Find(file.in.substr(0, file.in.find('#')));
    std::error_code error;
    return containerFile &&
           (std::filesystem::is_regular_file(folder_ + "/" + containerFile->file, error) ||
            std::filesystem::is_regular_file(Fetching::StoragePathOf(*containerFile), error));
}

bool Package::Read(const PackedFile& file, std::string& bytes) const {
    std::optional<std::string> fileBytes = ReadFile(folder_ + "/" + file.file);
    if (!fileBytes) fileBytes = ReadFile(Fetching::StoragePathOf(file));
    if (fileBytes) bytes = std::move(*fileBytes);
    return fileBytes.has_value();
}

} // namespace engine
