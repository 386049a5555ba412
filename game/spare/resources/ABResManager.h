// Opens the bundles that scenes, people and weapons share before the first of them is needed. Today none do.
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

// What lies in each of these folders and is shared: nothing yet.
inline const std::vector<std::string> kAssetBundleDepends;

class AssetBundleLoader : public std::enable_shared_from_this<AssetBundleLoader> {
  public:
    using Loader = std::shared_ptr<AssetBundleLoader>;

    std::shared_ptr<engine::AssetBundle> assetBundle; // none before the answer, and when it can't be had
    void LoadAssetAsync(const std::string& path, std::function<void(Loader)> callback);
    // With the first asset of its list.
    void LoadAssetAsync(const std::string& path,
                        std::function<void(std::shared_ptr<engine::Asset>, Loader)> callback);
    void Dispose(); // what came of it stays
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
    void OnLoadedAssetbundleAsync(AssetBundleLoader::Loader loader);
    static void Unload(Pool& pool, const char* line);

    size_t asynLoadSuccessCount = 0, dependsCount = 0;
    AsyncLoadProcess asyncLoad;
    AssetBundlePath curPath{};
    Pool botsAbPoll, weaponsAbPoll, sceneAbPoll, assetBundleCacheList;
    std::vector<std::shared_ptr<engine::AssetBundle>> prefabABCacheList;
};

// All three groups, one after the other.
class GameAssetBundleLoader : public Singleton<GameAssetBundleLoader> {
  public:
    AsyncLoadProcess StartLoadABDepends();

  private:
    static Routine Load(AsyncLoadProcess process);
};

} // namespace game
