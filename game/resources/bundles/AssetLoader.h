// The assets of one open bundle. What is asked with `cache` stays at hand.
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

using BundleArgs = std::vector<std::any>; // handed back to the callback
// Without an asset, it failed.
using OnBundleAsset = std::function<void(std::shared_ptr<engine::Asset>, const BundleArgs&)>;

class AssetLoader : public std::enable_shared_from_this<AssetLoader> {
  public:
    AssetLoader(std::shared_ptr<engine::AssetBundle> bundle, const std::string& name);

    void LoadAsset(const std::string& name, const BundleArgs& args, OnBundleAsset callback, bool cache) {
        LoadResource(name, args, std::move(callback), cache);
    }
    // A frame after the answer the bundle is closed, as the table of resources tells where it belongs.
    void LoadResource(const std::string& name, const BundleArgs& args, OnBundleAsset callback, bool cache);
    bool UnLoadAsset(const std::shared_ptr<engine::Asset>& asset);
    std::vector<std::string> RetrivaAllAssetName() const;
    void Dispose();    // closes the bundle; what came of it stays
    void DisposeAll(); // that goes, too

  private:
    static Routine Load(std::shared_ptr<AssetLoader> self, std::string name, BundleArgs args,
                        OnBundleAsset callback, bool cache);
    void Close(bool withObjects);

    std::shared_ptr<engine::AssetBundle> _currentAssetBundle;
    std::map<std::string, std::shared_ptr<engine::Asset>> _ht;
    std::string _abName;
};

} // namespace game
