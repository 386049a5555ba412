// Keeps the package as new as the server's. A new list, and what it changes of that which is here, comes
// first and takes its place as a whole; until then, and whenever anything goes wrong, the old package stays.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/core/Common.h"

namespace game {

// Which files came with the game: "InternalManifest" has their names, with back-slashes.
class InternalQueryServices {
  public:
    InternalQueryServices();
    bool QueryPackagedAssets(const std::string& package, std::string file) const;
    std::vector<std::string> files;
};

// Where the others are.
class RemoteServices {
  public:
    std::string GetRemoteMainURL(const std::string& file) const;
    std::string GetRemoteFallbackURL(const std::string& file) const { return GetRemoteMainURL(file); }
};

// What a store delivers beside the game: nothing.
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
    static constexpr const char* version = "1.0";

    static void OpenLast();                // the package as the last update left it
    static void GiveUpLast();              // the game can't start with it
    static Routine UpdatePackageVersion(); // only tells it in the log
    static Routine UpdatePackageManifest();
    // Of a file that is read as it lies there, such as the tables: the updated one, or that of the
    // installation.
    static std::string PlaceOf(const std::string& file);
};

} // namespace game
