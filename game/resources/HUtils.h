// Where the game's files lie, and whether there is a network.
#pragma once

#include <string>

namespace game {

class HUtils {
  public:
    static bool isNetworking(); // by either of the two below
    static bool IsWifi();
    static bool IsMobileData();

    // Developers' choice: nothing is read from where downloads go.
    static bool IsSimulationLoadAssets();

    // Folders end with "/".
    static std::string DataPathWithOutPlatform(); // what was downloaded
    static std::string DataPathWithPlatform();
    static std::string AppContentPath(); // what came with the game
};

} // namespace game
