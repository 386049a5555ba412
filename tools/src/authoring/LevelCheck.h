// What a level promises beyond its form: that all it names is there, and that a hunt can be played on it. The
// package tool asks; the game trusts its own package.
#pragma once

#include <string>
#include <vector>

namespace game {

class AuthoredTables;
namespace Config {
class Tables;
}

// Reads the level file of a mission as the game does. Scene and animals are looked up in the open package.
// Each fault begins with its line: "12: nodeInfos[0].nodeID: 3, but it is node 0".
std::vector<std::string> CheckLevel(int mission, const std::string& text, const AuthoredTables& tables,
                                    const Config::Tables& generated);

} // namespace game
