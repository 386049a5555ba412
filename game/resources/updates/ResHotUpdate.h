// Updates the asset package from the server. First downloads the new file list and the files that must
// change, then replaces the old list in one step. If anything goes wrong, the old package stays in use.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/core/Common.h"

namespace game {

// The files that came with the game. "InternalManifest" lists their names, with backslashes.
class InternalQueryServices {
  public:
    InternalQueryServices();
    bool QueryPackagedAssets(const std::string& package, std::string file) const;
    std::vector<std::string> files;
};

// The addresses of files on the update server.
class RemoteServices {
  public:
    std::string GetRemoteMainURL(const std::string& file) const;
    std::string GetRemoteFallbackURL(const std::string& file) const { return GetRemoteMainURL(file); }
};

// Files that the app store delivers separately. There are none.
class DeliveryQueryServices {
  public:
    struct Info {
        std::string path;
        uint64_t offset = 0;
    };
    bool QueryDeliveryFiles(const std::string&, const std::string&) const { return false; }
    Info GetDeliveryFileInfo(const std::string&, const std::string&) const { return {}; }
};

class ResHotUpdate {
  public:
    static std::string hotUrl();
    static constexpr const char* version = "1.0"; // folder on the update server

    static void OpenLastUpdate();          // opens the package of the last update
    static void RejectLastUpdate();        // rejects the last update, because the game can't start with it
    static Routine UpdatePackageVersion(); // only logs the server's version
    static Routine UpdatePackageManifest();
    // Returns the path of a file that is read directly, such as the tables: the updated file if there is one,
    // otherwise the installed one.
    static std::string PathOf(const std::string& file);
};

} // namespace game
