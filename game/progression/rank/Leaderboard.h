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

// What the window of a better place is opened with.
struct PlaceWon {
    Leaderboard list;
    int before = 0; // the player's place
};

REFLECT_ENUM(SeasonEndState, None, Up, Down, Mid)

} // namespace game
