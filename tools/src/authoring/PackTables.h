// The tables' part of packing the game: from content/ to the configuration database that the game opens.
#pragma once

#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

// Checks the tables of the folder `content` and writes the database file. With a fault nothing is written.
std::vector<TableFault> PackTables(const std::string& content, const std::string& database);

} // namespace game
