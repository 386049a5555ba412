// Reads the list of bundles and their dependencies. The list is in a bundle named after the platform.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/AssetBundle.h"
#include "engine/frame/Routine.h"
#include "game/core/Singleton.h"

namespace game {

struct BundleManifest {
    std::map<std::string, std::vector<std::string>> bundles; // direct dependencies by bundle
    std::vector<std::string> GetAllDependencies(const std::string& bundle) const; // including indirect ones
};

class ABManifestLoader : public Singleton<ABManifestLoader> {
  public:
    static ABManifestLoader& GetInstance() { return Instance(); }

    Routine LoadManifestFile();
    bool IsLoadFinish() const { return _isLoadFinish; }
    ABManifestLoader& SetFinish(std::function<void()> onLoaded); // called when the list is loaded
    const BundleManifest* GetABManifestObj() const;              // null until the list is loaded
    std::vector<std::string> RetrivaAllAssetName(const std::string& bundle) const; // all dependencies
    void Dispose();

  private:
    std::unique_ptr<BundleManifest> _manifestObj;
    std::shared_ptr<AssetBundle> _abReadManifest; // the bundle with the list, while it is read
    std::vector<std::function<void()>> OnFinish;  // called when the list is loaded
    bool _isLoadFinish = false;
};

} // namespace game
