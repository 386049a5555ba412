// A package from which something is left out, to be fetched by the game later.
#pragma once

#include <string>
#include <vector>

namespace pack {

// Writes it beside the packed one: the same list, without the files that have one of these tags. With it go
// the lists by which the older ways fetch: "Config/ANDROID_ResInfo.json", "files.txt" and the version.
void HoldBack(const std::string& package, const std::vector<std::string>& tags, const std::string& into);

} // namespace pack
