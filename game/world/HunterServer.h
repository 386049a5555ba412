// Downloads the assets of the hunt, and tells whether any are still missing.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "game/core/Singleton.h"

namespace engine {
class AssetDownload;
}

namespace game {

class WeaponInfo;

class HunterServer : public Singleton<HunterServer> {
  public:
    // Returns whether assets are missing. The first call starts the download, which runs until all are there.
    bool CheckNeedDownload();
    bool CheckNeedDownload(const WeaponInfo& rifle); // only the assets of `rifle`
    // If assets are missing, opens the window that shows the download, and returns true. Otherwise, returns
    // false: the hunt may begin.
    bool EnterHunter();

    // Null before the first `CheckNeedDownload`.
    std::shared_ptr<AssetDownload> resourceDownloaderOperation;

  private:
    std::map<std::string, std::shared_ptr<AssetDownload>> rifleDownloads_;
};

} // namespace game
