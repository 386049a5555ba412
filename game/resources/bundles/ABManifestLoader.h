// Reads which bundles there are and what each needs. The list lies in a bundle named after the platform.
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
    std::map<std::string, std::vector<std::string>> bundles;                      // what each needs directly
    std::vector<std::string> GetAllDependencies(const std::string& bundle) const; // and through others
};

class ABManifestLoader : public Singleton<ABManifestLoader> {
  public:
    static ABManifestLoader& GetInstance() { return Instance(); }

    Routine LoadManifestFile();
    bool IsLoadFinish() const { return _isLoadFinish; }
    ABManifestLoader& SetFinish(std::function<void()> action);                     // when the list is read
    const BundleManifest* GetABManifestObj() const;                                // none before
    std::vector<std::string> RetrivaAllAssetName(const std::string& bundle) const; // all that it needs
    void Dispose();

  private:
    std::unique_ptr<BundleManifest> _manifestObj;
    std::shared_ptr<engine::AssetBundle> _abReadManifest;
    std::vector<std::function<void()>> OnFinish;
    bool _isLoadFinish = false;
};

} // namespace game
