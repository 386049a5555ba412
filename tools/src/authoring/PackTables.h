// The tables' part of packing the game: from content/ to the configuration database that the game opens.
#pragma once

#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

// Checks the tables of content/ and writes the database file. With a fault nothing is written. Folders that
// lie on top add rows; only the form of these is checked, as no hunt needs them.
std::vector<TableFault> PackTables(const std::vector<std::string>& contents, const std::string& database);

} // namespace game
