// Decides which tier a player moves to at the end of a season, and which chest they win.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "game/data/config/RankTables.h"
#include "game/progression/rank/Leaderboard.h"

namespace game::SeasonRules {

constexpr int kFirstTier = 101;

struct Move {
    SeasonEndState state{};
    int tier = kFirstTier;
};
// Returns the player's move at the end of a season. `place` 0 means that they weren't on the list, which
// counts as one of the best places.
Move MoveAtEnd(const std::vector<std::shared_ptr<HunterRank>>& tiers, int tierId, int place);

int ChestFor(const HunterRank& tier, int place); // returns 0 for no chest
Leaderboard SortByScore(Leaderboard list); // sorts and numbers the places; equal scores keep their order
int PlaceOf(std::string_view playerId, const Leaderboard& list); // 0 = not on the list

} // namespace game::SeasonRules
