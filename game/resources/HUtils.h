// Where the game's files lie, whether there is a network, and which version is installed.
#pragma once

#include <string>
#include <string_view>

#include "engine/frame/Routine.h"
#include "engine/reflect/Json.h"
#include "game/core/Common.h"

namespace game {

class HUtils {
  public:
    static bool isNetworking(); // by either of the two below
    static bool IsWifi();
    static bool IsMobileData();

    // ---- Developers' choices ----
    static bool IsSimulationLoadAssets(); // nothing is read from where downloads go
    static void SetSimulationLoadAssets(bool simulate);
    static bool SkipServer();
    static void SetSkipServer(int skip); // 1: yes

    // ---- Folders, which end with "/" ----
    static std::string DataPathWithOutPlatform(); // what was downloaded
    static std::string DataPathWithPlatform();
    static std::string AppContentPath(); // what came with the game
    static std::string GetPlatform();    // whose files are fetched: "Android" on a desktop, too
    static bool IsAndroidPlatform() { return false; }

    // ---- Files ----
    static std::string md5file(const std::string& path); // lower-case hex; throws when it can't be read
    static bool IsExit(const std::string& path);
    static bool HasFile(const std::string& path) { return IsExit(path); }
    static void CreateDirectory(const std::string& file); // the folder that this file is to lie in
    static bool CreatFile(const std::string& path, std::string_view bytes);
    template <class T> // of a JSON file; none, with an error line, when there is no such object
    static std::shared_ptr<T> ReadFile(const std::string& path) {
        auto object = std::make_shared<T>();
        return ReadJson(path, engine::TypeOf<T>(), object.get()) ? object : nullptr;
    }
    template <class T>
    static void Show(const T&) {}

    // ---- Versions: numbers with points between them ----
    static bool IsFirstRunGame();
    static std::string GetLocalGameVersion(); // empty, with an error line, before one is stored
    static void SetLocalGameVersion(const std::string& version);
    static std::string GetCurrentGameVersion(); // of the files in the data folder; empty when it has none
    static bool isVersionChanged();             // those files aren't the server's
    static Routine GetServiceGameVersion();     // asks the server, for HConstant::SERVIER_GAME_VERSION
    // In the first or second number. A version that has fewer than two is another one, too.
    static bool IsVersionChangeBig(const std::string& server, const std::string& local);

  private:
    static bool ReadJson(const std::string& path, const engine::Type& type, void* object);
};

} // namespace game
