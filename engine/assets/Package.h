// A folder of packed files and its "manifest.json", which lists them. Only listed files can be read, and the
// manifest can't list files outside the folder.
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
    std::string location; // with its extension
    std::string type;     // name of its `AssetKind`
    std::string file;     // path in the folder; empty for a part of another file
    std::string in;       // "location#name" of this part in another file, such as a sprite in its atlas
    std::string hash;     // SHA-256 of the file
    int64_t size = 0;     // bytes
    std::vector<std::string> tags; // for `Assets::DownloadByTags`
    REFLECT(PackedFile, void, location, type, file, in, hash, size, tags)
};

struct Manifest {
    std::vector<PackedFile> files;
    REFLECT(Manifest, void, files)
};

class Package {
  public:
    // Returns null and logs an error if the manifest can't be read.
    static std::shared_ptr<Package> Open(const std::string& folder);

    // Returns the file at exactly this location, or null.
    const PackedFile* Find(std::string_view location) const;
    // Returns all files whose location is this one plus an extension.
    std::vector<const PackedFile*> WithoutExtension(std::string_view location) const;
    const std::vector<PackedFile>& Files() const { return manifest_.files; }

    bool Has(const PackedFile& file) const; // on disk: in the folder or downloaded
    // Callable from any thread. Returns false if the file can't be read.
    bool Read(const PackedFile& file, std::string& bytes) const;

  private:
    std::string folder_;
    Manifest manifest_;
    std::unordered_map<std::string_view, const PackedFile*> filesByLocation_;
    // The stem is the location without its extension.
    std::unordered_multimap<std::string_view, const PackedFile*> filesByStem_;
};

} // namespace engine
