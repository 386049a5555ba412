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
    auto load = [](Loader self, std::string folder, decltype(callback) answer) -> Routine {
        co_await NextFrame();
        self->assetBundle = AssetBundle::Open(folder);
        const auto names = self->assetBundle ? self->assetBundle->Names() : std::vector<std::string>{};
        const auto first = names.empty() ? nullptr : self->assetBundle->Load(names.front());
        if (answer) answer(first, self);
    };
    StartOnRoot(load(shared_from_this(), path, std::move(callback)));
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
    std::vector<std::string> there;
    for (const std::string& name : kAssetBundleDepends)
        if (const std::string path = folder + name + HConstant::AB_FILE_EXT;
            HUtils::IsExit(path + "/manifest.json"))
            there.push_back(path);
    dependsCount += there.size();
    if (there.empty()) asyncLoad.SetComplete();
    for (const std::string& path : there)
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

void ABResManager::Unload(Pool& pool, const char* line) {
    if (pool.empty()) return;
    for (const auto& loader : pool) loader->Dispose();
    pool.clear();
    GameDebug::Log(line);
}
void ABResManager::UnloadBotsAssetBundle() {
    Unload(botsAbPoll, "卸载怪物依赖项成功...");
}
void ABResManager::UnloadWeaponsAssetBundle() {
    Unload(weaponsAbPoll, "卸载武器依赖项成功...");
}
void ABResManager::UnloadScenesDependsAssetBundle() {
    Unload(sceneAbPoll, "卸载场景依赖项成功...");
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
    StartCoroutine(Load(process));
    return process;
}

Routine GameAssetBundleLoader::Load(AsyncLoadProcess process) {
    ABResManager& bundles = ABResManager::Instance();
    for (const auto& [group, line] : {std::pair(AssetBundlePath::Scenes, "场景依赖项加载完毕..."),
                                      {AssetBundlePath::AI, "NPC依赖项加载完毕..."},
                                      {AssetBundlePath::Weapon, "武器依赖项加载完毕..."}}) {
        co_await bundles.LoadAssetBundleDepends(group);
        GameDebug::Log(line);
    }
    process.SetComplete();
}

} // namespace game
