// The tags by which the game can download parts of the package later.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace pack {

// Returns the tags of a file. A chapter needs "Default Group", "General" and its own tag, such as "Chapter1".
// A hunt needs "Hunt" and the names of all rifles.
std::vector<std::string> TagsOf(std::string_view location);

} // namespace pack
