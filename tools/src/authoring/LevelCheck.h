// Checks that everything a level refers to exists, and that a hunt can be played on it. Only `tools/pack`
// does this; the game trusts its package.
#pragma once

#include <string>
#include <vector>

namespace game {

class AuthoredTables;
namespace Config {
class Tables;
}

// Checks the level file of a mission. Looks up its scene and animals in the open package. Each returned fault
// begins with its line: "12: nodeInfos[0].nodeID: 3, but it is node 0".
std::vector<std::string> CheckLevel(int mission, const std::string& levelText, const AuthoredTables& tables,
                                    const Config::Tables& generatedTables);

} // namespace game
