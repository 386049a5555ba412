// Makes the files from which the rival chooses what it replays: the recorded turns of a level, and a list of
// whole matches ("plays") that are made of them, from the weakest to the best.
//
//     PlayBook book = BindPlays(level, turns, ground);
//     for (const auto& [name, text] : book.files) … "Mapping/10101/score.json" …
#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/battle/RecordedPlays.h"
#include "game/data/config/WorldTables.h"
#include "game/data/levels/LevelInfo.h"

namespace game {

// Returns a turn as JSON, without the values that are 0 or false.
std::string TurnText(const BattleRecoderInfo& turn);

// Returns the score of a turn's shots, as a match counts it.
int ScoreOf(const BattleRecoderInfo& turn);

// Returns the version that a turn would get if it were recorded now. See `game/gun/hit/ShotScore.h`.
int32_t VersionOf(const BattleRecoderInfo& turn, const std::vector<HuntingPrey>& preyRows);

struct PlayBook {
    std::map<std::string, std::string> files; // names below "AIData/"
    // Turns that don't fit the level or have a wrong score, and routes with too few turns or plays.
    std::vector<std::string> faults;
};
constexpr size_t kFewestPlays = 5; // for each combination of the animals' routes
// `ground` counts from 1. Rivals are stronger on later ones.
PlayBook BindPlays(const LevelInfo& level, const std::vector<BattleRecoderInfo>& turns, int ground);

} // namespace game
