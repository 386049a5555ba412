// Names and addresses for updating the installed game.
#pragma once

#include <string>

#include "engine/services/Settings.h"
#include "game/core/Common.h"

namespace game {

struct HConstant {
    static constexpr const char* GAME_NAME = "QOX";            // name of the folder for downloads
    static constexpr const char* Game_Version = "gameVersion"; // key of the stored version
    static constexpr const char* Game_Default_Version = "0.0.1";
    static constexpr const char* LOCALE_STORAGE_DIR = "";
    static constexpr const char* WEB_ASSETS_BUNDLE_URL = "";
    static constexpr const char* VERSION_TXT = "2.2.5"; // a file's name; the file contains the real version
    static constexpr const char* FIRST_PACKAGE_FILE_LIST = "files.txt";
    static constexpr const char* UPDATE_RESOURCE_FILE_LIST = "hotFiles.txt";
    static constexpr const char* UPDATE_RESOURCE_DIR = "Update";
    static constexpr const char* MESSAGE = "";
    static constexpr const char* MESSAGE_1 = "正在解包文件: ";
    static constexpr const char* AB_FILE_EXT = "";
    static constexpr int ASSET_VERSION = 8;

    // The server's latest version; empty until the server has answered.
    static inline std::string SERVIER_GAME_VERSION;

    // Addresses, all relative to the setting "updates.address".
    static std::string LOCALE_ASSETS_BUNDLE_URL() { return AddressOf("server/"); }
    static std::string LOCALE_ASSETS_BUNDLE_URL_NET() { return AddressOf("2.2.5/"); }
    static std::string Skill_URL() { return AddressOf("Skill/"); }
    static std::string SERVICE_GAME_VERSION_URL() { return AddressOf("Main"); }
    static std::string GAME_VERSION_URL() { return AddressOf("server/2.2.5"); }

  private:
    static std::string AddressOf(const char* path) { return Settings::Text("updates.address") + path; }
};

} // namespace game
