// Whether everything that a hunt shows is on the device.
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
    // Begins to fetch what lacks when it is asked first; it goes on until all is there.
    bool CheckNeedDownload();
    bool CheckNeedDownload(const WeaponInfo& rifle); // of one alone
    // Shows how far that is. False, and nothing happens, when the hunt may begin.
    bool EnterHunter();

    std::shared_ptr<engine::AssetDownload> resourceDownloaderOperation; // none before the first question

  private:
    std::map<std::string, std::shared_ptr<engine::AssetDownload>> ofRifles_;
};

} // namespace game
