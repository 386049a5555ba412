// What the tables promise each other and the game: every reference, every row that somebody counts on.
#pragma once

#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

// `content` is the folder content/, for the texts and levels that rows name.
void CheckTables(const AuthoredTables& tables, const std::string& content, std::vector<TableFault>& faults);

} // namespace game
