#include "game/resources/bundles/AssetLoader.h"

#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"
#include "game/resources/bundles/ResMgr.h"

namespace game {

AssetLoader::AssetLoader(std::shared_ptr<AssetBundle> bundle, const std::string& bundleName)
    : _currentAssetBundle(std::move(bundle)), _abName(bundleName) {
    if (!_currentAssetBundle) GameDebug::LogError("Error：");
}

void AssetLoader::LoadResource(const std::string& assetName, const BundleArgs& args, OnBundleAsset callback,
                               bool cacheAsset) {
    if (const auto found = _ht.find(assetName); found != _ht.end() && callback)
        return callback(found->second, args);
    StartOnRoot(LoadFromBundle(shared_from_this(), assetName, args, std::move(callback), cacheAsset));
}

Routine AssetLoader::LoadFromBundle(std::shared_ptr<AssetLoader> self, std::string assetName, BundleArgs args,
                                    OnBundleAsset callback, bool cacheAsset) {
    co_await NextFrame();
    ResMgr& resources = ResMgr::Instance();
    const auto asset = self->_currentAssetBundle ? self->_currentAssetBundle->Load(assetName) : nullptr;
    if (!asset) GameDebug::LogError("Error::");
    if (asset && cacheAsset) {
        self->_ht[assetName] = asset;
        resources.AddAsset(assetName, asset);
    }
    if (callback) callback(asset, args);
    co_await NextFrame();
    if (const ResourceData* row = resources.GetAssetInfoByAssetName(assetName))
        resources.Dispose(row->chapter, row->abName);
}

bool AssetLoader::UnLoadAsset(const std::shared_ptr<Asset>& asset) {
    if (!asset) {
        GameDebug::LogError("ERROR:");
        return false;
    }
    std::erase_if(_ht, [&](const auto& each) { return each.second == asset; });
    return true;
}

std::vector<std::string> AssetLoader::RetrivaAllAssetName() const {
    return _currentAssetBundle ? _currentAssetBundle->Names() : std::vector<std::string>{};
}

void AssetLoader::CloseBundle(bool dropAssets) {
    if (!_currentAssetBundle) return GameDebug::Log(_abName + "_currentAssetBundle has be destroy");
    _currentAssetBundle->Unload(dropAssets);
    _currentAssetBundle = nullptr;
    ResMgr::Instance().singleABDic.erase(_abName);
}

void AssetLoader::Dispose() {
    CloseBundle(false);
}

void AssetLoader::DisposeAll() {
    GameDebug::Log(_abName + "  Unload true!!!");
    _ht.clear();
    CloseBundle(true);
}

} // namespace game
