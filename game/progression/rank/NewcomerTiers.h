// The first tiers: a newcomer climbs among robots, and no server is asked.
#pragma once

#include "game/progression/rank/Leaderboard.h"

namespace game::NewcomerTiers {

// The robots of the tier, and the player with this score behind those who have as many points. Empty where
// the tier is none of a newcomer's.
Leaderboard ListOf(int tier, int score);

} // namespace game::NewcomerTiers
