// Checks all levels: reads them as the game does, and checks that everything they refer to exists.
#include <string>
#include <vector>

#include "tools/src/authoring/AnimalRows.h"
#include "tools/src/authoring/AuthoredTables.h"
#include "tools/src/authoring/LevelCheck.h"
#include "tools/src/authoring/Levels.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

std::vector<std::string> CheckLevels(const Packer& packer) {
    if (!packer.IsShipped()) return {}; // the levels of content/proving/ aren't hunts
    std::vector<game::TableFault> tableFaults;
    game::AuthoredTables tables(packer.contentFolders, tableFaults);
    if (!tableFaults.empty()) return {}; // reported by the step that packs the tables
    const game::Config::Tables generatedTables =
        game::GeneratedTables(packer.contentFolders[0], tables.Of<game::HuntingPrey>());

    std::vector<std::string> faults;
    const std::string levelsFile = game::LevelsFile(packer.contentFolders[0]);
    for (const game::LevelText& level :
         game::WriteLevels(game::ReadPlannedAnimals(packer.contentFolders[0]), levelsFile, tableFaults))
        for (const std::string& fault : game::CheckLevel(level.mission, level.text, tables, generatedTables))
            faults.push_back(levelsFile + ":" + fault);
    return faults;
}
REGISTER_CONTENT_CHECK(CheckLevels)

} // namespace

} // namespace pack
