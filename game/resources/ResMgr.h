// Loads the game's assets by their paths in "Assets/HotRes/":
//
//     auto clip = AssetKit::ResMgr::Instance().LoadAssets<SoundClip>("Audio/Wolf_01");
//     AssetKit::ResMgr::Instance().PreloadPrefab<Sprite>("UI/Jibie/" + icon, [=](auto sprite) { … });
//
// An asset stays loaded while a `shared_ptr` to it exists, and after that until the next `UnloadAssets`. If
// it is missing or has another type, the result is null.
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
    AsyncProcess Init(AsyncProcess process); // also loads the sprite atlas that all windows share

    template <class T>
    std::shared_ptr<T> LoadAssets(const std::string& path) {
        return Assets::Load<T>(FullPath(path));
    }
    template <class T> // the same as `LoadAssets`
    std::shared_ptr<T> LoadAssetsAutoRelease(const std::string& path) {
        return LoadAssets<T>(path);
    }
    // For assets that a hunt needs repeatedly. They stay loaded until the program ends.
    template <class T>
    std::shared_ptr<T> LoadAssetsIgnoreRelease(const std::string& path) {
        std::shared_ptr<T> asset = LoadAssets<T>(path);
        if (asset) permanentAssets_.insert(asset);
        return asset;
    }
    // Returns all sprites of an atlas, or all clips of a model.
    template <class T>
    std::vector<std::shared_ptr<T>> LoadSubAssets(const std::string& path) {
        return Assets::LoadSub<T>(FullPath(path));
    }

    // `LoadSubAssetsAsync` does the same asynchronously. Wait until the load isn't busy, then take its
    // `Result()`.
    template <class T>
    struct SubAssetsLoad {
        std::string location;
        std::shared_ptr<AssetLoad> assetLoad;
        bool IsBusy() const { return assetLoad->IsBusy(); }
        std::vector<std::shared_ptr<T>> Result() const {
            if (IsBusy() || !assetLoad->Result()) return {};
            return Assets::LoadSub<T>(location);
        }
    };
    template <class T>
    SubAssetsLoad<T> LoadSubAssetsAsync(const std::string& path) {
        return {FullPath(path), Assets::LoadAsync<Asset>(FullPath(path))};
    }

    // These load asynchronously. The callback gets null if there is no such asset.
    template <class T>
    std::shared_ptr<AssetLoad> AsyncLoadAssets(const std::string& path) {
        return Assets::LoadAsync<T>(FullPath(path));
    }
    template <class T>
    void PreloadPrefabWithRelease(const std::string& path, std::function<void(std::shared_ptr<T>)> callback) {
        AsyncLoadAssets<T>(path)->OnDone([callback](AssetLoad& load) {
            if (callback) callback(load.ResultAs<T>());
        });
    }
    template <class T>
    void PreloadPrefab(const std::string& path, std::function<void(std::shared_ptr<T>)> callback) {
        LogPath(path);
        PreloadPrefabWithRelease<T>(path, [this, callback](std::shared_ptr<T> asset) {
            if (asset) permanentAssets_.insert(asset);
            if (callback) callback(asset);
        });
    }
    template <class T>
    void LoadWeapon(const std::string& weaponName, const std::string& assetPath,
                    std::function<void(std::shared_ptr<T>)> callback) {
        PreloadPrefab<T>("Weapon/" + weaponName + "/" + assetPath + ".prefab", callback);
    }

    // Adds the scene to those that are loaded.
    std::shared_ptr<SceneLoad> AsyncLoadScene(const std::string& path);
    void UnloadAssets() { Assets::UnloadUnused(); }

    // Returns a download of all missing files with these tags. Call `Begin` to start it. After an error, it
    // tries again every 3 seconds.
    std::shared_ptr<AssetDownload> DownloaderByTags(const std::vector<std::string>& tags);
    // Returns whether files with these tags are missing. The first call creates and starts `download`.
    bool NeedsDownload(std::shared_ptr<AssetDownload>& download, const std::vector<std::string>& tags);

  private:
    static std::string FullPath(const std::string& path);
    static void LogPath(const std::string& path);
    Routine PrepareAssets(AsyncProcess process);
    static Routine UpdatePackage();

    std::set<std::shared_ptr<Asset>> permanentAssets_;
};

} // namespace game::AssetKit
