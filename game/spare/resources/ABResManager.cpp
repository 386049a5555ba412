#include "game/spare/resources/ABResManager.h"

#include "engine/assets/Assets.h"
#include "game/core/GameDebug.h"
#include "game/resources/HConstant.h"
#include "game/resources/HUtils.h"

namespace game {

// ---- A single bundle ----

void AssetBundleLoader::LoadAssetAsync(const std::string& path, std::function<void(Loader)> callback) {
    LoadAssetAsync(path, [callback = std::move(callback)](std::shared_ptr<Asset>, Loader loader) {
        if (callback) callback(loader);
    });
}

void AssetBundleLoader::LoadAssetAsync(const std::string& path,
                                       std::function<void(std::shared_ptr<Asset>, Loader)> callback) {
    auto loadBundle = [](Loader self, std::string folder, decltype(callback) onLoaded) -> Routine {
        co_await NextFrame();
        self->assetBundle = AssetBundle::Open(folder);
        const auto assetNames = self->assetBundle ? self->assetBundle->Names() : std::vector<std::string>{};
        const auto firstAsset = assetNames.empty() ? nullptr : self->assetBundle->Load(assetNames.front());
        if (onLoaded) onLoaded(firstAsset, self);
    };
    StartOnRoot(loadBundle(shared_from_this(), path, std::move(callback)));
}

void AssetBundleLoader::Dispose() {
    if (assetBundle) assetBundle->Unload(false);
    assetBundle = nullptr;
}

// ---- Shared bundles ----

AsyncLoadProcess ABResManager::LoadAssetBundleDepends(AssetBundlePath group) {
    curPath = group;
    asyncLoad = {};
    const std::string folder = HUtils::DataPathWithPlatform() + ToText(group) + "/";
    std::vector<std::string> bundlePaths;
    for (const std::string& name : kAssetBundleDepends)
        if (const std::string path = folder + name + HConstant::AB_FILE_EXT;
            HUtils::IsExit(path + "/manifest.json"))
            bundlePaths.push_back(path);
    dependsCount += bundlePaths.size();
    if (bundlePaths.empty()) asyncLoad.SetComplete();
    for (const std::string& path : bundlePaths)
        std::make_shared<AssetBundleLoader>()->LoadAssetAsync(
            path, [this](AssetBundleLoader::Loader loader) { OnLoadedAssetbundleAsync(loader); });
    return asyncLoad;
}

void ABResManager::OnLoadedAssetbundleAsync(AssetBundleLoader::Loader loader) {
    assetBundleCacheList.push_back(loader);
    if (curPath == AssetBundlePath::Weapon) weaponsAbPoll.push_back(loader);
    if (curPath == AssetBundlePath::AI) botsAbPoll.push_back(loader);
    if (curPath == AssetBundlePath::Scenes) sceneAbPoll.push_back(loader);
    if (++asynLoadSuccessCount < dependsCount) return;
    asynLoadSuccessCount = dependsCount = 0;
    asyncLoad.SetComplete();
}

void ABResManager::UnloadPool(Pool& pool, const char* logMessage) {
    if (pool.empty()) return;
    for (const auto& loader : pool) loader->Dispose();
    pool.clear();
    GameDebug::Log(logMessage);
}
void ABResManager::UnloadBotsAssetBundle() {
    UnloadPool(botsAbPoll, "卸载怪物依赖项成功...");
}
void ABResManager::UnloadWeaponsAssetBundle() {
    UnloadPool(weaponsAbPoll, "卸载武器依赖项成功...");
}
void ABResManager::UnloadScenesDependsAssetBundle() {
    UnloadPool(sceneAbPoll, "卸载场景依赖项成功...");
}

void ABResManager::UnloadPrefabAssetBundle() {
    for (const auto& bundle : prefabABCacheList) bundle->Unload(false);
    prefabABCacheList.clear();
    GameDebug::Log("卸载预加载的预制体Bundle成功...");
}

void ABResManager::Dealloc() {
    Assets::UnloadUnused();
}

// ---- All groups ----

AsyncLoadProcess GameAssetBundleLoader::StartLoadABDepends() {
    AsyncLoadProcess process;
    StartCoroutine(LoadAllGroups(process));
    return process;
}

Routine GameAssetBundleLoader::LoadAllGroups(AsyncLoadProcess process) {
    ABResManager& bundleManager = ABResManager::Instance();
    for (const auto& [group, logMessage] : {std::pair(AssetBundlePath::Scenes, "场景依赖项加载完毕..."),
                                            {AssetBundlePath::AI, "NPC依赖项加载完毕..."},
                                            {AssetBundlePath::Weapon, "武器依赖项加载完毕..."}}) {
        co_await bundleManager.LoadAssetBundleDepends(group);
        GameDebug::Log(logMessage);
    }
    process.SetComplete();
}

} // namespace game
