// A folder of packed files with its list, "manifest.json": what there is and where it lies. Nothing outside
// the list can be reached, and the list may name nothing outside the folder.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/reflect/Type.h"

namespace engine {

struct PackedFile {
    std::string location;          // with its extension
    std::string type;              // name of the asset kind that the file is of
    std::string file;              // below the folder; empty for a part of another file
    std::string in;                // "location#name" of the file that this is a part of: a sprite's atlas
    std::string hash;              // SHA-256 of the file
    int64_t size = 0;              // bytes
    std::vector<std::string> tags; // by which it can be downloaded
    REFLECT(PackedFile, void, location, type, file, in, hash, size, tags)
};

struct Manifest {
    std::vector<PackedFile> files;
    REFLECT(Manifest, void, files)
};

class Package {
  public:
    // None, with a log line, when the list can't be read.
    static std::shared_ptr<Package> Open(const std::string& folder);

    // The file of exactly that location.
    const PackedFile* Find(std::string_view location) const;
    // All whose location is this one with an extension more.
    std::vector<const PackedFile*> WithoutExtension(std::string_view location) const;
    const std::vector<PackedFile>& Files() const { return manifest_.files; }

    bool Has(const PackedFile& file) const; // it lies in the folder
    // From any thread; false when it can't be read.
    bool Read(const PackedFile& file, std::string& bytes) const;

  private:
    std::string folder_;
    Manifest manifest_;
    std::unordered_map<std::string_view, const PackedFile*> byLocation_;
    std::unordered_multimap<std::string_view, const PackedFile*> byStem_;
};

} // namespace engine
