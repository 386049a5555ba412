// Checks the configuration tables: all references between them, and all rows that the game relies on.
#pragma once

#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

// `contentFolder` is the path of content/, which has the texts and levels that rows refer to.
void CheckTables(const AuthoredTables& tables, const std::string& contentFolder,
                 std::vector<TableFault>& faults);

} // namespace game
