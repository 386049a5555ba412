// Keeps the assets that a battle has loaded until it ends:
//
//     pool.PreloadPrefab<ObjectTree>("Props/Can", [](auto can) { … });
#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "game/resources/ResMgr.h"

namespace game {

class BattleResPool {
  public:
    // Returns null if there is no such asset, or if it has another type.
    template <class T>
    std::shared_ptr<T> PreloadPrefabImmediately(const std::string& path) {
        auto cachedAsset = resDic_.find(path);
        if (cachedAsset == resDic_.end()) {
            auto newAsset = AssetKit::ResMgr::Instance().LoadAssets<T>(path);
            if (!newAsset) return nullptr;
            cachedAsset = resDic_.emplace(path, newAsset).first;
        }
        const auto* asset = std::any_cast<std::shared_ptr<T>>(&cachedAsset->second);
        return asset ? *asset : nullptr;
    }
    template <class T>
    void PreloadPrefab(const std::string& path, const std::function<void(std::shared_ptr<T>)>& onLoaded) {
        onLoaded(PreloadPrefabImmediately<T>(path));
    }
    void Dispose() { resDic_.clear(); }

  private:
    std::unordered_map<std::string, std::any> resDic_; // the loaded assets, by path
};

} // namespace game
