// Opens a bundle after its dependencies, then loads an asset from it.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/resources/bundles/AssetLoader.h"

namespace game {

struct ResourceData;

// Dependencies of a bundle, and the bundles that depend on it.
class ABRelation {
  public:
    explicit ABRelation(const std::string& bundleName) : _abName(bundleName) {}
    void AddDepence(const std::string& name) { AddName(_listAllDepenceAB, name); }
    // Returns whether this has removed the last dependency.
    bool RemoveDepence(const std::string& name) { return RemoveName(_listAllDepenceAB, name); }
    const std::vector<std::string>& GetAllDepence() const { return _listAllDepenceAB; }
    void AddReference(const std::string& name) { AddName(_listAllReferenceAB, name); }
    bool RemoveReference(const std::string& name) { return RemoveName(_listAllReferenceAB, name); }
    const std::vector<std::string>& GetAllReference() const { return _listAllReferenceAB; }

  private:
    static void AddName(std::vector<std::string>& list, const std::string& name);
    // Returns whether this has removed the last name.
    static bool RemoveName(std::vector<std::string>& list, const std::string& name);

    std::string _abName; // the bundle's name
    // Names of the bundles that it depends on, and of those that depend on it.
    std::vector<std::string> _listAllDepenceAB, _listAllReferenceAB;
};

class SingleABLoader : public std::enable_shared_from_this<SingleABLoader> {
  public:
    using OnComplete = std::function<void(const std::string& bundle)>;
    SingleABLoader(const std::string& bundleName, OnComplete onComplete);

    Routine loadAssetBundle(); // also ends if the bundle can't be opened
    bool IsLoaded() const { return bool(_assetLoader); }
    bool HasEnded() const { return hasLoadEnded_; }
    void LoadAsset(const std::string& assetName, const BundleArgs& args, OnBundleAsset callback,
                   bool cacheAsset);
    void UnLoadAsset(const std::shared_ptr<Asset>& asset);
    std::vector<std::string> RetrivaAllAssetName() const;
    void Dispose();
    void DisposeAll();

  private:
    std::shared_ptr<AssetLoader> _assetLoader; // null until the bundle is open
    std::string _abName, _abDownloadPath;      // the bundle's name, and where its downloaded files are
    OnComplete onAssetBundleDownloadComplete;  // called when the bundle is open; nothing is downloaded
    bool hasLoadEnded_ = false;
};

class MultiABMgr : public std::enable_shared_from_this<MultiABMgr> {
  public:
    MultiABMgr(const std::string& folder, const std::string& bundleName,
               SingleABLoader::OnComplete onComplete, BundleArgs arguments, OnBundleAsset onAssetLoaded,
               bool cacheAssets);

    Routine LoadAssetBundle(std::string bundle);
    Routine LoadReference(std::string bundle, std::string dependentBundle); // opens a dependency
    void LoadABComplete(const std::string& bundle);                         // called when a bundle is open
    void LoadAsset(const std::string& bundleName, const std::string& assetName,
                   const BundleArgs& callbackArguments, OnBundleAsset callback, bool cacheAsset);
    void Dispose();                               // closes all bundles and keeps their assets
    void DisposeAll();                            // closes all bundles and drops their assets
    static Routine DisposeData(ResourceData row); // closes the row's bundle at the end of the frame

  private:
    std::shared_ptr<SingleABLoader> singleABLoader; // the one that was created last
    std::map<std::string, std::shared_ptr<SingleABLoader>> dicSingleABLoaderCache; // by bundle
    std::map<std::string, ABRelation> dicABRelation;                               // by bundle
    std::string currentFolderName, currentABPath; // the second is the requested bundle's name
    SingleABLoader::OnComplete
        onAllABLoadComplete; // called when the requested bundle and its dependencies are open
    OnBundleAsset onAssetLoadComplete;
    BundleArgs args; // passed on to `onAssetLoadComplete`
    bool cache;      // whether the requested asset stays loaded
};

} // namespace game
