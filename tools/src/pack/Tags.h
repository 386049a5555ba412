// By what a part of the package can be fetched later.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace pack {

// Who asks for which: a chapter for "Default Group", "General" and its own, a hunt for "Hunt" and the names
// of all rifles.
std::vector<std::string> TagsOf(std::string_view location);

} // namespace pack
