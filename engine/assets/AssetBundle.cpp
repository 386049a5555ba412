#include "engine/assets/AssetBundle.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace engine {

std::shared_ptr<AssetBundle> AssetBundle::Open(const std::string& folder) {
    auto bundle = std::make_shared<AssetBundle>();
    bundle->package_ = Package::Open(folder);
    return bundle->package_ ? bundle : nullptr;
}

std::vector<std::string> AssetBundle::Names() const {
    std::vector<std::string> names;
    if (package_)
        for (const PackedFile& file : package_->Files()) names.push_back(file.location);
    return names;
}

std::shared_ptr<Asset> AssetBundle::Load(const std::string& name) {
    if (!package_) return nullptr;
    const PackedFile* file = package_->Find(name);
    if (const auto matches = package_->WithoutExtension(name); !file && !matches.empty())
        file = matches.front();
    if (!file) return nullptr;
    std::shared_ptr<Asset>& asset = loadedAssets_[file->location];
    if (asset) return asset;
    const auto& kinds = AssetKind::All();
    const auto kind =
        std::ranges::find_if(kinds, [&](const AssetKind& each) { return each.name == file->type; });
    AssetSource source{.location = file->location};
    source.sibling = [package = package_, ownLocation = file->location](std::string_view relativePath) {
        std::string bytes;
        const PackedFile* siblingFile =
            package->Find(ownLocation.substr(0, ownLocation.rfind('/') + 1) + std::string(relativePath));
        if (siblingFile) package->Read(*siblingFile, bytes);
        return bytes;
    };
    try {
        if (kind == kinds.end()) throw AssetError("there is no asset kind " + file->type);
        if (!package_->Read(*file, source.bytes)) throw AssetError("the file can't be read");
        asset = kind->read(source);
        asset->location = file->location;
    } catch (const std::exception& error) {
        Log::Error(file->location + ": " + error.what());
    }
    return asset;
}

void AssetBundle::Unload(bool withAssets) {
    package_ = nullptr;
    if (withAssets) loadedAssets_.clear();
}

} // namespace engine
