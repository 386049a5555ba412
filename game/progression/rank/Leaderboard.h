// The players of a tier, the best first.
#pragma once

#include <string>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

struct HunterRankDataInfo { // names and pictures come from other players: don't trust them
    int Rank = 0, Value = 0;
    std::string PlayerId, Name, Avatar, HeadBox;
};
using Leaderboard = std::vector<HunterRankDataInfo>;

// Arguments for the window that shows a better place.
struct PlaceWon {
    Leaderboard list;
    int oldPlace = 0;
};

REFLECT_ENUM(SeasonEndState, None, Up, Down, Mid)

} // namespace game
