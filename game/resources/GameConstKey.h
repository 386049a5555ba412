// Names of files and folders that came with the game or are fetched later.
#pragma once

#include <string>

#include "engine/services/Application.h"
#include "game/resources/HUtils.h"

namespace game {

struct GameConstKey {
    static constexpr const char* GAME_NAME = "KRELD";
    static constexpr const char* DB_CONFIG = "Config.db";
    static constexpr const char* DB_PLAYER = "Data.db";
    static constexpr const char* PATH_CONFIG = "Config/";
    static constexpr const char* ResInfo = "ResInfo.json";
    static constexpr const char* PATH_POOL_RES = "PoolObjects";
    static constexpr const char* PLATFORM = "Android"; // whose files are fetched, on a desktop too

    // Folders end with "/".
    static std::string PATH_DB_PERSISTENT() { return engine::Application::DataFolder() + "/KRELD/"; }
    static std::string PATH_LOCALFILE() { return PATH_DB_PERSISTENT() + "KRELD/"; }
    static std::string PATH_PACKAGEDASSETS_CONFIG() { return HUtils::AppContentPath() + PATH_CONFIG; }
    // What can be fetched later.
    static std::string PATH_DOWNLOAD_RES_FILE() {
        return PATH_PACKAGEDASSETS_CONFIG() + "ANDROID_" + ResInfo;
    }
};

} // namespace game
