// A player's profile for one test: a data folder of its own, the packaged configuration and the generated
// tables. Each `Start` begins a new run of the game with this data.
#pragma once

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <string>

#include <unistd.h>

#include "engine/assets/Assets.h"
#include "engine/assets/Package.h"
#include "engine/base/Files.h"
#include "engine/frame/Runtime.h"
#include "engine/reflect/Json.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "game/data/Rows.h"
#include "game/data/player/PlayerTables.h"
#include "tools/src/authoring/PackTables.h"
#include "tools/src/shared/TemporaryFolder.h"

class Profile {
  public:
    Profile() {
        namespace fs = std::filesystem;
        const std::string tableFolder = "build/package/GenerateDatas/json";
        if (!fs::exists(tableFolder)) throw std::runtime_error("run tools/pack first");
        fs::create_directories(folder + "/data");
        fs::create_directories(folder + "/packaged");
        engine::Application::SetDataFolder(folder + "/data");
        engine::Settings::Set("database.refresh", "false"); // as in a released game
        engine::Application::SetPackagedFolder(folder + "/packaged");
        fs::copy_file(PackedTables(), folder + "/packaged/Config_lock202.db");
        engine::Manifest manifest;
        for (const auto& entry : fs::directory_iterator(tableFolder)) {
            std::string name = entry.path().filename();
            fs::copy_file(entry.path(), folder + "/packaged/" + name);
            engine::PackedFile& file = manifest.files.emplace_back();
            file.location = "Assets/HotRes/GenerateDatas/json/" + name;
            file.type = "text";
            file.file = name;
        }
        std::ofstream(folder + "/packaged/manifest.json") << ToJsonText(manifest);
    }
    ~Profile() { runtime.reset(); }

    // Ends the last run and begins a new one. Returns false if the data can't be opened.
    bool Start() {
        Begin();
        return game::DataMgr::Instance().Init({}).IsDone();
    }
    // Like `Start`, but doesn't open the data, as during sign-in.
    void Begin() {
        runtime.reset();
        runtime = std::make_unique<engine::Runtime>();
        engine::Assets::Open(folder + "/packaged");
    }
    std::string File(const std::string& name) const { return folder + "/data/" + name; }

    const TemporaryFolder temporaryFolder;
    const std::string& folder = temporaryFolder.path;
    std::unique_ptr<engine::Runtime> runtime;

  private:
    // Packing the tables takes a second with sanitizers, so all tests of a build share the packed file.
    static std::string PackedTables() {
        namespace fs = std::filesystem;
        const fs::path program = fs::read_symlink("/proc/self/exe");
        const std::string sharedFile = program.parent_path() / "test_tables.db";
        fs::file_time_type newestTime = fs::last_write_time(program);
        for (const auto& table : fs::directory_iterator("content/tables"))
            newestTime = std::max(newestTime, table.last_write_time());
        std::error_code ignored;
        if (fs::last_write_time(sharedFile, ignored) > newestTime) return sharedFile;

        const std::string temporaryFile = sharedFile + std::to_string(getpid());
        for (const auto& fault : game::PackTables({"content"}, temporaryFile))
            std::fprintf(stderr, "%s\n", fault.ToString().c_str());
        fs::rename(temporaryFile, sharedFile);
        return sharedFile;
    }
};

using game::Row;
using game::Table;
