// What a battle has loaded, kept until its end:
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
    // None when there is no such asset, or one of another kind.
    template <class T>
    std::shared_ptr<T> PreloadPrefabImmediately(const std::string& path) {
        auto cached = resDic_.find(path);
        if (cached == resDic_.end()) {
            auto asset = AssetKit::ResMgr::Instance().LoadAssets<T>(path);
            if (!asset) return nullptr;
            cached = resDic_.emplace(path, asset).first;
        }
        const auto* asset = std::any_cast<std::shared_ptr<T>>(&cached->second);
        return asset ? *asset : nullptr;
    }
    template <class T>
    void PreloadPrefab(const std::string& path, const std::function<void(std::shared_ptr<T>)>& loaded) {
        loaded(PreloadPrefabImmediately<T>(path));
    }
    void Dispose() { resDic_.clear(); }

  private:
    std::unordered_map<std::string, std::any> resDic_;
};

} // namespace game
