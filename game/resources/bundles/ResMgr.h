// The older asset loader: a table lists the bundle of each asset. The game itself uses `AssetKit::ResMgr`.
// Functions that have been replaced by that class log an error here.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/assets/AssetBundle.h"
#include "game/core/Singleton.h"
#include "game/resources/bundles/MultiABMgr.h"

namespace game {

class AITransform;

// A row of the table of assets.
struct ResourceData {
    std::string assetName, abName, chapter, type;
    std::string abPath; // also the asset's path in the game's package
    REFLECT(ResourceData, void, assetName, abName, chapter, type, abPath)
};

class ResMgr : public Singleton<ResMgr> {
  public:
    using Args = BundleArgs;
    using Bundle = std::shared_ptr<AssetBundle>;
    using Object_ = std::shared_ptr<Asset>;

    // Models of the animals that were loaded, by model name. Emptied at the start and end of each hunt.
    // Nothing reads it.
    std::unordered_map<std::string, Ref<AITransform>> aiTransformCache;

    // ---- The table, and loaded assets ----
    void ResInit(); // reads "ResourceData.json"; if it is missing, the table is empty
    const ResourceData* GetAssetInfoByAssetName(const std::string& name) const;
    const ResourceData* GetAssetInfoByAssetPath(const std::string& path) const;
    void AddAsset(const std::string& name, Object_ asset) { AssetDic.try_emplace(name, std::move(asset)); }
    Object_ GetAsset(const std::string& name) const;
    void RmoveAsset(const std::string& name) { AssetDic.erase(name); }
    bool ContainsAsset(const std::string& name) const { return AssetDic.contains(name); }
    // Loads an asset of the game's package that the table lists. The callback gets null if it is missing.
    void LoadAsset(const std::string& name, const Args& args, OnBundleAsset callback, bool cache);
    // Returns `name`, or "" if there is no such shader.
    static std::string LoadShader(const std::string& name);

    // ---- Bundles ----
    // Closes the chapter's bundles and drops their assets. The bundles of other chapters stay open, but can't
    // be closed by `Dispose` any more.
    void DisposeALL(const std::string& chapter);
    void Dispose(const std::string& chapter, const std::string& bundle);
    void PreloadBundle(const std::string& bundle);
    void PreloadBundleAsyc(const std::string& path);
    void UnloadPreloadAB(const std::string& path); // keeps the loaded assets
    void UnloadPreloadAB();
    void PreloadEquipmentBundleAsyc(const std::string& bundleName);
    Routine LoadEquipmentAsyc(std::string folder, std::string bundleName, std::string assetName,
                              OnBundleAsset callback, Args args);
    Routine ClearEquipmentAssetBundle(); // waits until no equipment is being loaded

    std::map<std::string, ResourceData> ResourceDatas;
    std::map<std::string, Object_> AssetDic; // loaded assets by name
    // By chapter and bundle.
    std::map<std::string, std::map<std::string, std::shared_ptr<MultiABMgr>>> DicAllChapter;
    std::map<std::string, Bundle> singleABDic; // open bundles by name
    std::map<std::string, Bundle> weaponAB, aiWeaponAB;
    std::map<std::string, Bundle> EquipmentAB, preloadAB; // null for bundles that couldn't be opened

    // ---- Replaced by AssetKit::ResMgr. These load nothing and never call their callbacks ----
    Object_ LoadTimeLine(const std::string&) { return LogUnsupported(); }
    Object_ LoadABAnimator(const std::string&) { return LogUnsupported(); }
    Object_ LoadAudio(const std::string&) { return LogUnsupported(); }
    Bundle PreloadBundleImmediately(const std::string&) { return LogUnsupported(), nullptr; }
    void PreloadEquipmentBundle(const std::string&) { LogUnsupported(); }
    template <class C>
    void LoadEquipment(const std::string&, C&&, const Args& = {}) {
        LogUnsupported();
    }
    template <class T, class C>
    void PreloadPrefab(const std::string&, C&&, const Args& = {}) {
        LogUnsupported();
    }
    template <class T, class C>
    void PreloadPrefabImmediately(const std::string&, C&&, const Args& = {}) {
        LogUnsupported();
    }
    template <class T, class C>
    void PreloadObject(const std::string&, const std::string&, C&&, const Args& = {}) {
        LogUnsupported();
    }
    template <class T, class C>
    void LoadWeapon(const std::string&, const std::string&, C&&, const Args& = {}) {
        LogUnsupported();
    }
    template <class T, class C>
    void LoadWeaponImmediately(const std::string&, const std::string&, C&&, const Args& = {}) {
        LogUnsupported();
    }
    template <class T, class C>
    void LoadPVPNPCWeapon(const std::string&, C&&) {
        LogUnsupported();
    }

  private:
    static Object_ LogUnsupported();
    Routine StartLoadAsset(ResourceData row, Args args, OnBundleAsset callback);

    int useEuqipmentNum = 0; // number of pieces of equipment being loaded
};

} // namespace game
