// The leaderboards of the first tiers, where newcomers compete with simulated hunters. They need no server.
#pragma once

#include "game/progression/rank/Leaderboard.h"

namespace game::NewcomerTiers {

// Returns the simulated hunters of the tier and the player, the best first. The player comes after hunters
// with the same score. Empty if newcomers don't play in this tier.
Leaderboard ListOf(int tierId, int score);

} // namespace game::NewcomerTiers
