// A package that is opened beside the game's own and closed again. Its assets are asked of it alone.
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
    // None, with a log line, for a damaged one.
    static std::shared_ptr<AssetBundle> Open(const std::string& folder);

    // The extension may be missing. None, with a log line, for what isn't there or can't be read.
    std::shared_ptr<Asset> Load(const std::string& name);
    std::vector<std::string> Names() const; // in order
    // Nothing more comes out of it. What was taken lives on with those who hold it; `withObjects` also lets
    // go of what the bundle itself holds.
    void Unload(bool withObjects);
    bool IsOpen() const { return bool(package_); }

  private:
    std::shared_ptr<Package> package_;
    std::map<std::string, std::shared_ptr<Asset>> loaded_; // by location
};

} // namespace engine
