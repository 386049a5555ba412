// An older index of the recorded turns. The game uses the lists of `ScoreFileInfo` instead
// (duel/robot/PlayFiles.h). No file in this format exists, so the meaning of its numbers isn't known.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

struct BRIndexLevel {
    int32_t Score = 0, Weapon = 0, Bullet = 0;
    std::string Path;
    REFLECT(BRIndexLevel, void, Score, Weapon, Bullet, Path)
};

struct BRIndex {
    std::map<int, std::map<int, std::map<int, std::vector<BRIndexLevel>>>> Levels;
    std::map<std::string, int> MappingTable;

    static BRIndex Read(std::string_view json); // throws std::runtime_error if `json` isn't such an index
};

} // namespace game
