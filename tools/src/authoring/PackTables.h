// Packs the tables of content/ into the configuration database that the game opens.
#pragma once

#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

// Writes the database file and returns the faults of the tables. Broken references don't prevent writing, but
// invalid files do. `contentFolders` are content/, followed by folders that add rows. References are only
// checked if there are no such folders, because added rows needn't follow the game's rules.
std::vector<TableFault> PackTables(const std::vector<std::string>& contentFolders,
                                   const std::string& databaseFile);

} // namespace game
