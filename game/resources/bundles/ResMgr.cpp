#include "game/resources/bundles/ResMgr.h"

#include "engine/assets/Assets.h"
#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/render/shaders/Shaders.h"
#include "game/core/GameDebug.h"
#include "game/resources/HUtils.h"
#include "game/resources/LowerCase.h"
#include "game/resources/ResMgr.h"
#include "game/resources/bundles/ABManifestLoader.h"

namespace game {

namespace {

std::string EquipmentBundleFolder(const std::string& bundleName) {
    return HUtils::DataPathWithPlatform() + "pvpequipment/" + bundleName;
}

// Whether the bundle was downloaded.
bool IsBundleDownloaded(const std::string& folder, const std::string& bundleName) {
    return StaysInside(bundleName) && HUtils::IsExit(folder + "/manifest.json");
}

} // namespace

ResMgr::Object_ ResMgr::LogUnsupported() {
    GameDebug::LogError("调用旧resload");
    return nullptr;
}

// ---- The table ----

void ResMgr::ResInit() {
    StartCoroutine(ABManifestLoader::GetInstance().LoadManifestFile());
    std::vector<ResourceData> rows;
    if (const auto text = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>("ResourceData.json"))
        for (const std::string& error : FromJson(text->text, rows)) Log::Error(text->location + ":" + error);
    for (const ResourceData& row : rows) ResourceDatas.try_emplace(row.assetName, row);
    GameDebug::Log("初始化资源信息数据完毕");
}

const ResourceData* ResMgr::GetAssetInfoByAssetName(const std::string& name) const {
    const auto row = ResourceDatas.find(name);
    if (row != ResourceDatas.end()) return &row->second;
    GameDebug::Log("找不到资源路径，请检查数据库！！！");
    return nullptr;
}

const ResourceData* ResMgr::GetAssetInfoByAssetPath(const std::string& path) const {
    for (const auto& [name, row] : ResourceDatas)
        if (row.abPath == path) return &row;
    GameDebug::LogError("找不到指定的资源，请检查数据库！！！");
    return nullptr;
}

ResMgr::Object_ ResMgr::GetAsset(const std::string& name) const {
    const auto found = AssetDic.find(name);
    return found == AssetDic.end() ? nullptr : found->second;
}

void ResMgr::LoadAsset(const std::string& name, const Args& args, OnBundleAsset callback, bool) {
    const ResourceData* row = GetAssetInfoByAssetName(name);
    const Object_ cachedAsset = row ? GetAsset(row->assetName) : nullptr;
    if (row && !cachedAsset)
        StartCoroutine(StartLoadAsset(*row, args, std::move(callback)));
    else if (callback)
        callback(cachedAsset, args);
}

Routine ResMgr::StartLoadAsset(ResourceData row, Args args, OnBundleAsset callback) {
    const auto load = AssetKit::ResMgr::Instance().AsyncLoadAssets<Asset>(row.abPath);
    co_await load;
    if (!load->Result()) LogUnsupported();
    if (callback) callback(load->Result(), args);
}

std::string ResMgr::LoadShader(const std::string& name) {
    const std::string shaderName = Shaders::Exists(name) ? name : "";
    GameDebug::Log(shaderName + "shader");
    return shaderName;
}

// ---- Bundles ----

void ResMgr::DisposeALL(const std::string& chapter) {
    if (const auto chapterManagers = DicAllChapter.find(chapter); chapterManagers != DicAllChapter.end())
        for (const auto& [path, manager] : chapterManagers->second) manager->DisposeAll();
    DicAllChapter.clear();
    Assets::UnloadUnused();
}

void ResMgr::Dispose(const std::string& chapter, const std::string& bundle) {
    const auto chapterManagers = DicAllChapter.find(chapter);
    if (chapterManagers == DicAllChapter.end()) return;
    if (const auto manager = chapterManagers->second.find(bundle); manager != chapterManagers->second.end())
        manager->second->Dispose();
}

void ResMgr::PreloadBundle(const std::string& bundle) {
    LogUnsupported();
    PreloadBundleAsyc(bundle);
}

void ResMgr::PreloadBundleAsyc(const std::string& path) {
    LogUnsupported();
    const std::string bundleName = LowerCase(path),
                      bundleFolder = HUtils::DataPathWithPlatform() + "/" + bundleName;
    if (preloadAB.contains(bundleName) || !IsBundleDownloaded(bundleFolder, bundleName)) return;
    GameDebug::Log("武器AB包存在，开始加载AB包资源", bundleName);
    preloadAB[bundleName] = AssetBundle::Open(bundleFolder);
}

void ResMgr::UnloadPreloadAB(const std::string& path) {
    const auto found = preloadAB.find(LowerCase(path));
    if (found == preloadAB.end()) return;
    if (found->second) found->second->Unload(false);
    preloadAB.erase(found);
}

void ResMgr::UnloadPreloadAB() {
    for (const auto& [path, bundle] : preloadAB)
        if (bundle) bundle->Unload(false);
    preloadAB.clear();
}

void ResMgr::PreloadEquipmentBundleAsyc(const std::string& bundleName) {
    LogUnsupported();
    if (EquipmentAB.contains(bundleName) ||
        !IsBundleDownloaded(EquipmentBundleFolder(bundleName), bundleName))
        return;
    GameDebug::Log("武器AB包存在，开始加载AB包资源", bundleName);
    EquipmentAB[bundleName] = AssetBundle::Open(EquipmentBundleFolder(bundleName));
}

Routine ResMgr::LoadEquipmentAsyc(std::string folder, std::string bundleName, std::string assetName,
                                  OnBundleAsset callback, Args args) {
    const std::string location = "Assets/HotRes/" + folder + "/" + bundleName + "/" + assetName + ".prefab";
    GameDebug::Log("准备下载装备" + assetName + "|" + folder);
    Object_ asset;
    if (EquipmentAB.contains(bundleName)) {
        GameDebug::Log("包含ab包");
        ++useEuqipmentNum;
        co_await NextFrame();
        if (const Bundle openBundle = EquipmentAB[bundleName]) asset = openBundle->Load(location);
        GameDebug::Log("ab包存在装备 ", !asset);
        --useEuqipmentNum;
    } else if (!IsBundleDownloaded(EquipmentBundleFolder(bundleName), bundleName)) {
        GameDebug::Log("不存在ab包", EquipmentBundleFolder(bundleName));
        const auto load =
            AssetKit::ResMgr::Instance().AsyncLoadAssets<Asset>(folder + "/" + bundleName + "/" + assetName);
        co_await load;
        asset = load->Result();
    } else {
        GameDebug::Log("存在ab包", EquipmentBundleFolder(bundleName));
        const Bundle openBundle = EquipmentAB[bundleName] =
            AssetBundle::Open(EquipmentBundleFolder(bundleName));
        if (openBundle) asset = openBundle->Load(location);
        if (!openBundle)
            GameDebug::Log("bundle == null", EquipmentBundleFolder(bundleName));
        else if (!asset)
            GameDebug::Log("找不到对应的ab包：请检查路径是否正确", bundleName, location);
    }
    if (callback) callback(asset, args);
}

Routine ResMgr::ClearEquipmentAssetBundle() {
    LogUnsupported();
    co_await Until([this] { return useEuqipmentNum == 0; });
    for (const auto& [name, bundle] : EquipmentAB) {
        GameDebug::Log(name);
        if (bundle) bundle->Unload(false);
    }
    EquipmentAB.clear();
}

} // namespace game
