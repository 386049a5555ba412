// Names of files and folders that are part of the game or downloaded later.
#pragma once

#include <string>

#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "game/resources/HUtils.h"

namespace game {

struct GameConstKey {
    static constexpr const char* GAME_NAME = "KRELD";
    static constexpr const char* DB_CONFIG = "Config.db";
    static constexpr const char* DB_PLAYER = "Data.db";
    static constexpr const char* PATH_CONFIG = "Config/";
    static constexpr const char* ResInfo = "ResInfo.json";
    static constexpr const char* PATH_POOL_RES = "PoolObjects";
    // The platform whose files are downloaded, also on a desktop.
    static constexpr const char* PLATFORM = "Android";

    // The password of the player's database is a setting instead.
    static constexpr const char* DB_Password = "";

    // Folders end with "/". On a desktop, several of them are the same.
    static std::string PATH_DB_EDITOR() { return HUtils::AppContentPath() + "{0}"; }
    static std::string PATH_DB_ANDROID_PACKAGEDASSETSPATH() { return HUtils::AppContentPath(); }
    static std::string PATH_DB_IOS_PACKAGEDASSETSPATH() { return HUtils::AppContentPath(); }
    static std::string PATH_DB_OTHERPLATFORM() { return HUtils::AppContentPath(); }
    static std::string PATH_DB_PERSISTENT() { return Application::DataFolder() + "/KRELD/"; }
    static std::string PATH_LOCALFILE() { return PATH_DB_PERSISTENT() + "KRELD/"; }
    static std::string PATH_PACKAGEDASSETS_CONFIG() {
        return PATH_DB_ANDROID_PACKAGEDASSETSPATH() + PATH_CONFIG;
    }
    // Indexes of the files that can be downloaded.
    static std::string PATH_DOWNLOAD_RES_FILE() { return PATH_DOWNLOAD_RES_FILE_ANDROID(); }
    static std::string PATH_DOWNLOAD_RES_FILE_IOS() {
        return PATH_PACKAGEDASSETS_CONFIG() + "IOS_" + ResInfo;
    }
    static std::string PATH_DOWNLOAD_RES_FILE_ANDROID() {
        return PATH_PACKAGEDASSETS_CONFIG() + "ANDROID_" + ResInfo;
    }

    static std::string URL_NETWORK_TIME() { return Settings::Text("time.address"); }
    static std::string URL_RESDOWNLOAD() { return Settings::Text("updates.address"); }
    static std::string URL_DOWNLOAD_TEST() { return URL_RESDOWNLOAD() + "test"; }
};

} // namespace game
