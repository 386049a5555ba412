// Tells where the game's files are, whether there is a network, and which version is installed.
#pragma once

#include <string>
#include <string_view>

#include "engine/frame/Routine.h"
#include "engine/reflect/Json.h"
#include "game/core/Common.h"

namespace game {

class HUtils {
  public:
    static bool isNetworking(); // true with Wi-Fi or mobile data
    static bool IsWifi();
    static bool IsMobileData();

    // ---- Options for developers ----
    static bool IsSimulationLoadAssets(); // whether levels in the download folder are ignored
    static void SetSimulationLoadAssets(bool areDownloadsIgnored);
    static bool SkipServer();
    static void SetSkipServer(int skip); // 1 = true; has no effect

    // ---- Folders; they end with "/" ----
    static std::string DataPathWithOutPlatform(); // downloaded files
    static std::string DataPathWithPlatform();
    static std::string AppContentPath(); // installed files
    static std::string GetPlatform(); // the platform whose files are downloaded: "Android", also on a desktop
    static bool IsAndroidPlatform() { return false; }

    // ---- Files ----
    static std::string md5file(const std::string& path); // lower-case hex; throws if the file can't be read
    static bool IsExit(const std::string& path);         // whether the file exists
    static bool HasFile(const std::string& path) { return IsExit(path); }
    static void CreateDirectory(const std::string& file); // creates the folder of `file`
    static bool CreatFile(const std::string& path, std::string_view bytes);
    // Reads a JSON file. Logs an error and returns null if it is missing or invalid.
    template <class T>
    static std::shared_ptr<T> ReadFile(const std::string& path) {
        auto object = std::make_shared<T>();
        return ReadJson(path, TypeOf<T>(), object.get()) ? object : nullptr;
    }
    template <class T>
    static void Show(const T&) {}

    // ---- Versions, such as "1.2.3" ----
    static bool IsFirstRunGame();
    static std::string GetLocalGameVersion(); // logs an error and returns "" if none is stored
    static void SetLocalGameVersion(const std::string& version);
    static std::string GetCurrentGameVersion(); // version of the downloaded files; empty if there are none
    static bool isVersionChanged(); // whether the downloaded files have another version than the server's
    static Routine GetServiceGameVersion(); // asks the server and sets `HConstant::SERVIER_GAME_VERSION`
    // Whether the first or the second number differs. Also true if `serverVersion` has fewer than two
    // numbers.
    static bool IsVersionChangeBig(const std::string& serverVersion, const std::string& localVersion);

  private:
    static bool ReadJson(const std::string& path, const Type& type, void* object);
};

} // namespace game
