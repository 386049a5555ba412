// Packs the tables of content/ into the configuration database that the game opens.
#pragma once

#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

// Writes the database file and returns the faults of the tables. Writes nothing if a file isn't valid; broken
// references don't prevent it. `contents` is content/, followed by folders that add rows. With such folders,
// references aren't checked, because no hunt needs those rows.
std::vector<TableFault> PackTables(const std::vector<std::string>& contents, const std::string& database);

} // namespace game
