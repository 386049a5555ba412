// Reads all authored levels as the game does, and looks whether what they name is there.
#include <filesystem>
#include <set>

#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "game/core/Util.h"
#include "game/data/generated/Tables.h"
#include "tools/src/authoring/AuthoredTables.h"
#include "tools/src/authoring/LevelCheck.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

namespace fs = std::filesystem;

std::string Read(const fs::path& path) {
    return engine::ReadFile(path).value_or("");
}

std::vector<std::string> CheckLevels(const Packer& packer) {
    if (!packer.IsShipped()) return {}; // they aren't hunts
    const fs::path package = packer.In("package");
    std::vector<game::TableFault> tableFaults;
    game::AuthoredTables tables(packer.contents, tableFaults);
    if (!tableFaults.empty()) return {}; // the step that packs the tables tells of them
    game::Config::Tables generated([&](const std::string& file) {
        return game::Config::ParseTable(Read(package / "GenerateDatas/json" / (file + ".json")));
    });

    std::vector<std::string> faults;
    fs::directory_iterator folder(package / "Hunt/leveldata");
    for (const fs::path& file : std::set<fs::path>(begin(folder), end(folder))) {
        int mission = game::Util::ToInt(file.stem().string());
        for (const std::string& fault : game::CheckLevel(mission, Read(file), tables, generated))
            faults.push_back(file.string() + ":" + fault);
    }
    return faults;
}
REGISTER_CONTENT_CHECK(CheckLevels)

} // namespace

} // namespace pack
