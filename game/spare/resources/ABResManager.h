// Loads the asset bundles that scenes, characters and weapons share, before any of them is needed.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/AssetBundle.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(AssetBundlePath, Test, Scenes, AI, Weapon)

// Names of the shared bundles, the same in each group's folder. There are none yet.
inline const std::vector<std::string> kAssetBundleDepends;

class AssetBundleLoader : public std::enable_shared_from_this<AssetBundleLoader> {
  public:
    using Loader = std::shared_ptr<AssetBundleLoader>;

    std::shared_ptr<AssetBundle> assetBundle; // null until it is loaded, and if that fails
    void LoadAssetAsync(const std::string& path, std::function<void(Loader)> callback);
    // The same, but the callback also gets the first asset of the bundle, or null.
    void LoadAssetAsync(const std::string& path,
                        std::function<void(std::shared_ptr<Asset>, Loader)> callback);
    void Dispose(); // keeps the assets that were loaded from it
};

class ABResManager : public Singleton<ABResManager> {
  public:
    AsyncLoadProcess LoadAssetBundleDepends(AssetBundlePath group);
    void UnloadBotsAssetBundle();
    void UnloadWeaponsAssetBundle();
    void UnloadScenesDependsAssetBundle();
    void UnloadPrefabAssetBundle();
    void Dealloc();

  private:
    using Pool = std::vector<AssetBundleLoader::Loader>;
    // Stores a loaded bundle. Completes `asyncLoad` when it was the last one of its group.
    void OnLoadedAssetbundleAsync(AssetBundleLoader::Loader loader);
    static void UnloadPool(Pool& pool, const char* logMessage);

    size_t asynLoadSuccessCount = 0, dependsCount = 0; // bundles that are loaded, and all requested ones
    AsyncLoadProcess asyncLoad;                        // completes when the requested group is loaded
    AssetBundlePath curPath{};                         // the group that was requested last
    // Loaded bundles of characters, weapons and scenes, and those of all groups.
    Pool botsAbPoll, weaponsAbPoll, sceneAbPoll, assetBundleCacheList;
    std::vector<std::shared_ptr<AssetBundle>> prefabABCacheList; // always empty: nothing fills it
};

// Loads the bundles of all three groups, one group after the other.
class GameAssetBundleLoader : public Singleton<GameAssetBundleLoader> {
  public:
    AsyncLoadProcess StartLoadABDepends();

  private:
    static Routine LoadAllGroups(AsyncLoadProcess process);
};

} // namespace game
