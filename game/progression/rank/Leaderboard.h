// The list of a tier's players, the best first.
#pragma once

#include <string>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

struct HunterRankDataInfo { // names and pictures come from other players
    int Rank = 0, Value = 0;
    std::string PlayerId, Name, Avatar, HeadBox;
};
using Leaderboard = std::vector<HunterRankDataInfo>;

REFLECT_ENUM(SeasonEndState, None, Up, Down, Mid)

} // namespace game
