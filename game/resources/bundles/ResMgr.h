// The older way to assets: a table tells in which bundle one lies. The game itself asks AssetKit::ResMgr;
// what loads in a way that only that one knows says so in the log and gives none.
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
    std::string abPath; // also its location in the game's package
    REFLECT(ResourceData, void, assetName, abName, chapter, type, abPath)
};

class ResMgr : public Singleton<ResMgr> {
  public:
    using Args = BundleArgs;
    using Bundle = std::shared_ptr<engine::AssetBundle>;
    using Object_ = std::shared_ptr<engine::Asset>;

    // The views of animals that are loaded, by the name of their model. Each hunt begins and ends without
    // any.
    std::unordered_map<std::string, Ref<AITransform>> aiTransformCache;

    // ---- The table, and what is at hand ----
    void ResInit(); // reads "ResourceData.json" of the package; without it the table is empty
    const ResourceData* GetAssetInfoByAssetName(const std::string& name) const;
    const ResourceData* GetAssetInfoByAssetPath(const std::string& path) const;
    void AddAsset(const std::string& name, Object_ asset) { AssetDic.try_emplace(name, std::move(asset)); }
    Object_ GetAsset(const std::string& name) const;
    void RmoveAsset(const std::string& name) { AssetDic.erase(name); }
    bool ContainsAsset(const std::string& name) const { return AssetDic.contains(name); }
    // Of the game's package, by the table. The callback gets none for what isn't there.
    void LoadAsset(const std::string& name, const Args& args, OnBundleAsset callback, bool cache);
    static std::string LoadShader(const std::string& name); // its name; empty when there is none

    // ---- Bundles ----
    void DisposeALL(const std::string& chapter); // with what came of them; the others are only forgotten
    void Dispose(const std::string& chapter, const std::string& bundle);
    void PreloadBundle(const std::string& bundle);
    void PreloadBundleAsyc(const std::string& path);
    void UnloadPreloadAB(const std::string& path); // what came of it stays
    void UnloadPreloadAB();
    void PreloadEquipmentBundleAsyc(const std::string& name);
    Routine LoadEquipmentAsyc(std::string folder, std::string bundle, std::string name,
                              OnBundleAsset callback, Args args);
    Routine ClearEquipmentAssetBundle(); // once nobody waits for one

    std::map<std::string, ResourceData> ResourceDatas;
    std::map<std::string, Object_> AssetDic;
    std::map<std::string, std::map<std::string, std::shared_ptr<MultiABMgr>>> DicAllChapter;
    std::map<std::string, Bundle> singleABDic; // open ones, by name
    std::map<std::string, Bundle> weaponAB, aiWeaponAB;
    std::map<std::string, Bundle> EquipmentAB, preloadAB; // none: it is being loaded

    // ---- What AssetKit::ResMgr does instead. No callback is ever called ----
    Object_ LoadTimeLine(const std::string&) { return Old(); }
    Object_ LoadABAnimator(const std::string&) { return Old(); }
    Object_ LoadAudio(const std::string&) { return Old(); }
    Bundle PreloadBundleImmediately(const std::string&) { return Old(), nullptr; }
    void PreloadEquipmentBundle(const std::string&) { Old(); }
    template <class C>
    void LoadEquipment(const std::string&, C&&, const Args& = {}) {
        Old();
    }
    template <class T, class C>
    void PreloadPrefab(const std::string&, C&&, const Args& = {}) {
        Old();
    }
    template <class T, class C>
    void PreloadPrefabImmediately(const std::string&, C&&, const Args& = {}) {
        Old();
    }
    template <class T, class C>
    void PreloadObject(const std::string&, const std::string&, C&&, const Args& = {}) {
        Old();
    }
    template <class T, class C>
    void LoadWeapon(const std::string&, const std::string&, C&&, const Args& = {}) {
        Old();
    }
    template <class T, class C>
    void LoadWeaponImmediately(const std::string&, const std::string&, C&&, const Args& = {}) {
        Old();
    }
    template <class T, class C>
    void LoadPVPNPCWeapon(const std::string&, C&&) {
        Old();
    }

  private:
    static Object_ Old();
    Routine StartLoadAsset(ResourceData row, Args args, OnBundleAsset callback);

    int useEuqipmentNum = 0; // who waits for a piece of equipment
};

} // namespace game
