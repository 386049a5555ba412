// The texts' part of packing the game: from texts.csv to a file for each language.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

// By the language's name, as the game reads it from "Language/English": a list of keys with their texts.
// `contents`: content/, and folders that add texts. Faults name file and line.
std::map<std::string, std::string> PackTexts(const std::vector<std::string>& contents,
                                             std::vector<TableFault>& faults);

} // namespace game
