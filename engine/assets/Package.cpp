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
    const std::string list = folder + "/manifest.json";
    const std::optional<std::string> text = ReadFile(list);
    if (!text) {
        Log::Error("there is no asset package in " + folder);
        return nullptr;
    }
    if (const auto faults = FromJson(*text, package->manifest_); !faults.empty()) {
        Log::Error(list + ":" + faults.front());
        return nullptr;
    }
    for (const PackedFile& file : package->manifest_.files) {
        if (!StaysInside(file.file)) {
            Log::Error(list + ": " + file.location + " lies outside the package and is left out");
            continue;
        }
        std::string_view location = file.location;
        package->byLocation_[location] = &file;
        size_t name = location.rfind('/') + 1;
        for (size_t dot = location.find('.', name); dot != std::string_view::npos;
             dot = location.find('.', dot + 1))
            package->byStem_.emplace(location.substr(0, dot), &file);
    }
    return package;
}

const PackedFile* Package::Find(std::string_view location) const {
    auto found = byLocation_.find(location);
    return found == byLocation_.end() ? nullptr : found->second;
}

std::vector<const PackedFile*> Package::WithoutExtension(std::string_view location) const {
    std::vector<const PackedFile*> files;
    auto [from, to] = byStem_.equal_range(location);
    for (; from != to; ++from) files.push_back(from->second);
    std::ranges::sort(files); // in the order of the manifest
    return files;
}

bool Package::Has(const PackedFile& file) const {
    const PackedFile* whole = file.in.empty() ? &file : Find(file.in.substr(0, file.in.find('#')));
    std::error_code error;
    return whole && (std::filesystem::is_regular_file(folder_ + "/" + whole->file, error) ||
                     std::filesystem::is_regular_file(Fetching::PlaceOf(*whole), error));
}

bool Package::Read(const PackedFile& file, std::string& bytes) const {
    std::optional<std::string> read = ReadFile(folder_ + "/" + file.file);
    if (!read) read = ReadFile(Fetching::PlaceOf(file));
    if (read) bytes = std::move(*read);
    return read.has_value();
}

} // namespace engine
