// Loads assets from one open bundle. Assets loaded with `cacheAsset` stay loaded.
#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/AssetBundle.h"
#include "engine/frame/Routine.h"
#include "game/core/Common.h"

namespace game {

using BundleArgs = std::vector<std::any>; // passed on to the callback
// The asset is null if loading failed.
using OnBundleAsset = std::function<void(std::shared_ptr<Asset>, const BundleArgs&)>;

class AssetLoader : public std::enable_shared_from_this<AssetLoader> {
  public:
    AssetLoader(std::shared_ptr<AssetBundle> bundle, const std::string& bundleName);

    void LoadAsset(const std::string& assetName, const BundleArgs& args, OnBundleAsset callback,
                   bool cacheAsset) {
        LoadResource(assetName, args, std::move(callback), cacheAsset);
    }
    // Loads an asset. If it wasn't cached, closes the bundle that the table in `ResMgr` lists for it, one
    // frame after the callback.
    void LoadResource(const std::string& assetName, const BundleArgs& args, OnBundleAsset callback,
                      bool cacheAsset);
    bool UnLoadAsset(const std::shared_ptr<Asset>& asset);
    std::vector<std::string> RetrivaAllAssetName() const;
    void Dispose();    // closes the bundle and keeps its assets
    void DisposeAll(); // closes the bundle and drops its assets

  private:
    static Routine LoadFromBundle(std::shared_ptr<AssetLoader> self, std::string assetName, BundleArgs args,
                                  OnBundleAsset callback, bool cacheAsset);
    void CloseBundle(bool dropAssets);

    std::shared_ptr<AssetBundle> _currentAssetBundle;
    std::map<std::string, std::shared_ptr<Asset>> _ht; // assets that stay loaded, by name
    std::string _abName;                               // the bundle's name
};

} // namespace game
