// Who moves where at the end of a season, and what a place is worth.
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
// `place` 0: the player was on no list, which counts as a good one.
Move AtEnd(const std::vector<std::shared_ptr<HunterRank>>& tiers, int tier, int place);

int ChestFor(const HunterRank& tier, int place); // 0: none
Leaderboard ByScore(Leaderboard list);           // with new places; who stood before stays before an equal
int PlaceOf(std::string_view playerId, const Leaderboard& list); // 0: nowhere

} // namespace game::SeasonRules
