#include "game/resources/bundles/AssetLoader.h"

#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"
#include "game/resources/bundles/ResMgr.h"

namespace game {

AssetLoader::AssetLoader(std::shared_ptr<AssetBundle> bundle, const std::string& name)
    : _bundle(std::move(bundle)), _bundleName(name) {
    if (!_bundle) GameDebug::LogError("Error：");
}

void AssetLoader::LoadResource(const std::string& name, const BundleArgs& args, OnBundleAsset callback,
                               bool cacheAsset) {
    if (const auto found = _cachedAssets.find(name); found != _cachedAssets.end() && callback)
        return callback(found->second, args);
    StartOnRoot(LoadFromBundle(shared_from_this(), name, args, std::move(callback), cacheAsset));
}

Routine AssetLoader::LoadFromBundle(std::shared_ptr<AssetLoader> self, std::string name, BundleArgs args,
                                    OnBundleAsset callback, bool cacheAsset) {
    co_await NextFrame();
    ResMgr& resources = ResMgr::Instance();
    const auto asset = self->_bundle ? self->_bundle->Load(name) : nullptr;
    if (!asset) GameDebug::LogError("Error::");
    if (asset && cacheAsset) {
        self->_cachedAssets[name] = asset;
        resources.AddAsset(name, asset);
    }
    if (callback) callback(asset, args);
    co_await NextFrame();
    if (const ResourceData* row = resources.GetAssetInfoByAssetName(name))
        resources.Dispose(row->chapter, row->abName);
}

bool AssetLoader::UnLoadAsset(const std::shared_ptr<Asset>& asset) {
    if (!asset) {
        GameDebug::LogError("ERROR:");
        return false;
    }
    std::erase_if(_cachedAssets, [&](const auto& each) { return each.second == asset; });
    return true;
}

std::vector<std::string> AssetLoader::RetrivaAllAssetName() const {
    return _bundle ? _bundle->Names() : std::vector<std::string>{};
}

void AssetLoader::CloseBundle(bool dropAssets) {
    if (!_bundle) return GameDebug::Log(_bundleName + "_currentAssetBundle has be destroy");
    _bundle->Unload(dropAssets);
    _bundle = nullptr;
    ResMgr::Instance().singleABDic.erase(_bundleName);
}

void AssetLoader::Dispose() {
    CloseBundle(false);
}

void AssetLoader::DisposeAll() {
    GameDebug::Log(_bundleName + "  Unload true!!!");
    _cachedAssets.clear();
    CloseBundle(true);
}

} // namespace game
