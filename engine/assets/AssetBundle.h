// A package that is opened and closed separately from the game's own. `Assets` doesn't know it: load its
// assets through the bundle.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/assets/Package.h"

namespace engine {

class AssetBundle {
  public:
    // Returns null and logs an error if the package can't be read.
    static std::shared_ptr<AssetBundle> Open(const std::string& folder);

    // The extension may be left out. Returns null if there is no such asset, or, with an error in the log, if
    // it can't be read.
    std::shared_ptr<Asset> Load(const std::string& name);
    std::vector<std::string> Names() const; // in the order of the manifest
    // Closes the package; nothing can be loaded from it afterwards. Loaded assets stay valid as long as a
    // pointer to them exists. The bundle itself keeps such pointers unless `withAssets` is set.
    void Unload(bool withAssets);
    bool IsOpen() const { return bool(package_); }

  private:
    std::shared_ptr<Package> package_;
    std::map<std::string, std::shared_ptr<Asset>> loadedAssets_; // by location
};

} // namespace engine
