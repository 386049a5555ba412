// Binds the recorded turns of a level into the files from which the robot chooses: every turn by itself, and
// whole matches made of them, spread from the clumsiest to the best.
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

// As short as it can be read: without what is zero.
std::string PlayText(const BattleRecoderInfo& turn);

// What the match counts for a turn, by its shots.
int ScoreOf(const BattleRecoderInfo& turn);

// What a turn would have as its version if it were recorded now, see `gun/hit/ShotScore.h`.
int32_t VersionOf(const BattleRecoderInfo& turn, const std::vector<HuntingPrey>& animals);

struct PlayBook {
    std::map<std::string, std::string> files; // names below "AIData/"
    // Turns that don't fit the level or their own score, and animals' routes that nobody has played.
    std::vector<std::string> faults;
};
constexpr size_t kFewestPlays = 5; // for each way in which the animals can run
// `ground`: from 1, as who comes to a later one hunts better.
PlayBook BindPlays(const LevelInfo& level, const std::vector<BattleRecoderInfo>& turns, int ground);

} // namespace game
