// The game's way to its assets, by path below "Assets/HotRes/":
//
//     auto clip = AssetKit::ResMgr::Instance().LoadAssets<SoundClip>("Audio/Wolf_01");
//     AssetKit::ResMgr::Instance().PreloadPrefab<Sprite>("UI/Jibie/" + icon, [=](auto sprite) { … });
//
// An asset lives as long as somebody holds it, and until the next `UnloadAssets`. What is missing, or of
// another type, gives none.
#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace engine {
class AssetDownload;
class SceneLoad;
} // namespace engine

namespace game::AssetKit {

class ResMgr : public Singleton<ResMgr> {
  public:
    AsyncProcess Init(AsyncProcess process); // the atlas that all windows share is there at its end

    template <class T>
    std::shared_ptr<T> LoadAssets(const std::string& path) {
        return engine::Assets::Load<T>(FullPath(path));
    }
    template <class T> // the same: what nobody holds is released
    std::shared_ptr<T> LoadAssetsAutoRelease(const std::string& path) {
        return LoadAssets<T>(path);
    }
    // For what a hunt needs again and again: it stays loaded until the run ends.
    template <class T>
    std::shared_ptr<T> LoadAssetsIgnoreRelease(const std::string& path) {
        std::shared_ptr<T> asset = LoadAssets<T>(path);
        if (asset) kept_.insert(asset);
        return asset;
    }
    // All sprites of an atlas, all clips of a model.
    template <class T>
    std::vector<std::shared_ptr<T>> LoadSubAssets(const std::string& path) {
        return engine::Assets::LoadSub<T>(FullPath(path));
    }

    // The same in a later frame: wait for it, then take what there is.
    template <class T>
    struct SubAssetsLoad {
        std::string location;
        std::shared_ptr<engine::AssetLoad> whole;
        bool IsBusy() const { return whole->IsBusy(); }
        std::vector<std::shared_ptr<T>> Result() const {
            if (IsBusy() || !whole->Result()) return {};
            return engine::Assets::LoadSub<T>(location);
        }
    };
    template <class T>
    SubAssetsLoad<T> LoadSubAssetsAsync(const std::string& path) {
        return {FullPath(path), engine::Assets::LoadAsync<engine::Asset>(FullPath(path))};
    }

    // These answer in a later frame. The callback gets none when there is no such asset.
    template <class T>
    std::shared_ptr<engine::AssetLoad> AsyncLoadAssets(const std::string& path) {
        return engine::Assets::LoadAsync<T>(FullPath(path));
    }
    template <class T>
    void PreloadPrefabWithRelease(const std::string& path, std::function<void(std::shared_ptr<T>)> callback) {
        AsyncLoadAssets<T>(path)->OnDone([callback](engine::AssetLoad& load) {
            if (callback) callback(load.ResultAs<T>());
        });
    }
    template <class T>
    void PreloadPrefab(const std::string& path, std::function<void(std::shared_ptr<T>)> callback) {
        LogPath(path);
        PreloadPrefabWithRelease<T>(path, [this, callback](std::shared_ptr<T> asset) {
            if (asset) kept_.insert(asset); // until the run ends, too
            if (callback) callback(asset);
        });
    }
    template <class T>
    void LoadWeapon(const std::string& name, const std::string& assetPath,
                    std::function<void(std::shared_ptr<T>)> callback) {
        PreloadPrefab<T>("Weapon/" + name + "/" + assetPath + ".prefab", callback);
    }

    std::shared_ptr<engine::SceneLoad> AsyncLoadScene(const std::string& path); // on top of what is loaded
    void UnloadAssets() { engine::Assets::UnloadUnused(); }

    // Fetches what the package tags so and isn't here yet; tries again every 3 seconds until it has all.
    // Begin it.
    std::shared_ptr<engine::AssetDownload> DownloaderByTags(const std::vector<std::string>& tags);
    // For who needs them and keeps the download: the first question begins it. True until all is here.
    bool NeedsDownload(std::shared_ptr<engine::AssetDownload>& kept, const std::vector<std::string>& tags);

  private:
    static std::string FullPath(const std::string& path);
    static void LogPath(const std::string& path);
    Routine Prepare(AsyncProcess process);
    static Routine PrepareHost();

    std::set<std::shared_ptr<engine::Asset>> kept_;
};

} // namespace game::AssetKit
