// Makes a package that lacks some of its files, for testing how the game downloads them.
#pragma once

#include <string>
#include <vector>

namespace pack {

// Copies `packageFolder` to `targetFolder`, without the files that have one of `heldBackTags`. The package's
// manifest still lists them. Also writes what the older ways to download (game/spare/resources/) need:
// "Config/ANDROID_ResInfo.json", "files.txt" and the version.
void HoldBack(const std::string& packageFolder, const std::vector<std::string>& heldBackTags,
              const std::string& targetFolder);

} // namespace pack
