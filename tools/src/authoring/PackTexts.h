// Packs content/texts/texts.csv into a file for each language.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

// Returns the files by language, "English" for example. Each is a JSON list of keys with their texts.
// `contentFolders` are content/, followed by folders that add texts.
std::map<std::string, std::string> PackTexts(const std::vector<std::string>& contentFolders,
                                             std::vector<TableFault>& faults);

} // namespace game
