// A server with a few files, and a device that downloads from it.
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <thread>

#include "desktop/server/GameServer.h"
#include "desktop/server/LoopbackPort.h"
#include "engine/assets/Package.h"
#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "engine/frame/Runtime.h"
#include "engine/reflect/Json.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "game/core/CoroutineMgr.h"

struct FileServer {
    const std::string dataFolder = engine::Application::DataFolder(), servedFolder = dataFolder + "/served";
    std::optional<engine::Runtime> runtime;
    desktop::GameServer server{dataFolder + "/server"};
    desktop::LoopbackPort port{server};

    FileServer() {
        std::filesystem::create_directories(servedFolder);
        port.Serve(servedFolder);
        engine::Settings::Set("updates.address", port.Address() + "/files/");
        engine::Settings::Set("web.patience", "1");
        engine::Settings::Set("network", "local");
        Restart();
    }
    // Ends the game at once and starts it again.
    void Restart() {
        runtime.reset();
        runtime.emplace();
        engine::Create("GM")->Add<game::GM>();
        game::GM::Instance()->InitGame();
        game::GM::Instance()->GetMgr<game::CoroutineMgr>()->Init({});
    }

    static void PutFile(const std::string& file, const std::string& bytes) {
        std::filesystem::create_directories(std::filesystem::path(file).parent_path());
        engine::WriteFile(file, bytes);
    }
    // Writes the files and their manifest, in the format of tools/pack.
    static void WritePackage(const std::string& packageFolder,
                             const std::map<std::string, std::string>& files,
                             const std::vector<std::string>& tags = {},
                             const std::string& assetFolder = "Assets/HotRes/") {
        engine::Manifest manifest;
        for (const auto& [name, bytes] : files) {
            PutFile(packageFolder + "/" + name, bytes);
            manifest.files.push_back({assetFolder + name, "text", name, "",
                                      engine::FileDigest("SHA256", packageFolder + "/" + name),
                                      static_cast<int64_t>(bytes.size()), tags});
        }
        PutFile(packageFolder + "/manifest.json", ToJsonText(manifest));
    }

    template <class F>
    bool Until(F&& isDone, int frames = 8000) { // longer than the timeout of a silent server
        for (int i = 0; i < frames && !isDone(); ++i) {
            runtime->Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isDone();
    }
};
