#include "game/resources/bundles/MultiABMgr.h"

#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "game/core/GameDebug.h"
#include "game/resources/HUtils.h"
#include "game/resources/bundles/ABManifestLoader.h"
#include "game/resources/bundles/ResMgr.h"

namespace game {

void ABRelation::AddName(std::vector<std::string>& list, const std::string& name) {
    if (std::ranges::find(list, name) == list.end()) list.push_back(name);
}
bool ABRelation::RemoveName(std::vector<std::string>& list, const std::string& name) {
    return std::erase(list, name) && list.empty();
}

// ---- One bundle ----

SingleABLoader::SingleABLoader(const std::string& bundleName, OnComplete onComplete)
    : _abName(bundleName), _abDownloadPath(HUtils::DataPathWithPlatform() + bundleName),
      onAssetBundleDownloadComplete(std::move(onComplete)) {}

Routine SingleABLoader::loadAssetBundle() {
    const auto self = shared_from_this();
    auto& openBundles = ResMgr::Instance().singleABDic;
    hasLoadEnded_ = false;
    const auto found = openBundles.find(_abName);
    const bool needsOpening = found == openBundles.end();
    if (needsOpening) co_await NextFrame();
    auto bundle = !needsOpening          ? found->second
                  : StaysInside(_abName) ? AssetBundle::Open(_abDownloadPath)
                                         : nullptr;
    if (bundle) {
        if (needsOpening) openBundles[_abName] = bundle;
        _assetLoader = std::make_shared<AssetLoader>(bundle, _abName);
        if (onAssetBundleDownloadComplete) onAssetBundleDownloadComplete(_abName);
    } else {
        GameDebug::LogError("ERROR:" + _abDownloadPath);
    }
    if (!needsOpening) co_await NextFrame();
    hasLoadEnded_ = true;
}

void SingleABLoader::LoadAsset(const std::string& assetName, const BundleArgs& args, OnBundleAsset callback,
                               bool cacheAsset) {
    if (_assetLoader)
        _assetLoader->LoadAsset(assetName, args, std::move(callback), cacheAsset);
    else if (callback)
        callback(nullptr, args);
}
void SingleABLoader::UnLoadAsset(const std::shared_ptr<Asset>& asset) {
    if (_assetLoader) _assetLoader->UnLoadAsset(asset);
}
std::vector<std::string> SingleABLoader::RetrivaAllAssetName() const {
    return _assetLoader ? _assetLoader->RetrivaAllAssetName() : std::vector<std::string>{};
}
void SingleABLoader::Dispose() {
    if (_assetLoader) _assetLoader->Dispose();
}
void SingleABLoader::DisposeAll() {
    if (_assetLoader) _assetLoader->DisposeAll();
    _assetLoader = nullptr;
}

// ---- A bundle with its dependencies ----

MultiABMgr::MultiABMgr(const std::string& folder, const std::string& bundleName,
                       SingleABLoader::OnComplete onComplete, BundleArgs arguments,
                       OnBundleAsset onAssetLoaded, bool cacheAssets)
    : currentFolderName(folder), currentABPath(bundleName), onAllABLoadComplete(std::move(onComplete)),
      onAssetLoadComplete(std::move(onAssetLoaded)), args(std::move(arguments)), cache(cacheAssets) {}

Routine MultiABMgr::LoadAssetBundle(std::string bundle) {
    const auto self = shared_from_this();
    ABRelation& relation = dicABRelation.try_emplace(bundle, bundle).first->second;
    for (const std::string& dependency : ABManifestLoader::GetInstance().RetrivaAllAssetName(bundle)) {
        relation.AddDepence(dependency);
        co_await LoadReference(dependency, bundle);
    }
    auto& loader = dicSingleABLoaderCache[bundle];
    if (!loader) {
        loader = std::make_shared<SingleABLoader>(bundle,
                                                  [this](const std::string& name) { LoadABComplete(name); });
        singleABLoader = loader;
    }
    const auto currentLoader = loader;
    co_await currentLoader->loadAssetBundle();
    // Without the bundle, no asset will be loaded, so call the callback now.
    if (!currentLoader->IsLoaded() && bundle == currentABPath && onAssetLoadComplete)
        onAssetLoadComplete(nullptr, args);
}

Routine MultiABMgr::LoadReference(std::string bundle, std::string dependentBundle) {
    const auto self = shared_from_this();
    if (const auto relation = dicABRelation.find(bundle); relation != dicABRelation.end()) {
        relation->second.AddReference(dependentBundle);
        // Another call is opening the bundle, so wait for it. This can't deadlock if two bundles depend on
        // each other, because a bundle gets its loader only after its dependencies.
        const auto loader = dicSingleABLoaderCache.find(bundle);
        if (loader != dicSingleABLoaderCache.end())
            co_await Until([otherLoader = loader->second] { return otherLoader->HasEnded(); });
        co_return;
    }
    dicABRelation.try_emplace(bundle, bundle).first->second.AddReference(dependentBundle);
    co_await LoadAssetBundle(bundle);
}

void MultiABMgr::LoadABComplete(const std::string& bundle) {
    if (bundle != currentABPath) return;
    if (onAllABLoadComplete) onAllABLoadComplete(bundle);
    if (const ResourceData* row = ResMgr::Instance().GetAssetInfoByAssetPath(bundle)) {
        LoadAsset(row->abPath, row->assetName, args, onAssetLoadComplete, cache);
        return;
    }
    GameDebug::LogError("data is null!!!");
    if (onAssetLoadComplete) onAssetLoadComplete(nullptr, args);
}

void MultiABMgr::LoadAsset(const std::string& bundleName, const std::string& assetName,
                           const BundleArgs& callbackArguments, OnBundleAsset callback, bool cacheAsset) {
    const auto loader = dicSingleABLoaderCache.find(bundleName);
    if (loader != dicSingleABLoaderCache.end())
        return loader->second->LoadAsset(assetName, callbackArguments, std::move(callback), cacheAsset);
    GameDebug::LogError("no this abName:" + bundleName);
    if (callback) callback(nullptr, callbackArguments);
}

void MultiABMgr::Dispose() {
    for (const auto& [name, loader] : std::map(dicSingleABLoaderCache)) loader->Dispose();
}

void MultiABMgr::DisposeAll() {
    try {
        for (const auto& [name, loader] : std::map(dicSingleABLoaderCache)) loader->DisposeAll();
    } catch (const std::exception& error) {
        GameDebug::LogError(std::string("释放资源异常：") + error.what());
    }
}

Routine MultiABMgr::DisposeData(ResourceData row) {
    co_await EndOfFrame();
    ResMgr::Instance().Dispose(row.chapter, row.abName);
}

} // namespace game
