// The turns that came with the game, and the indexes that lead to them: below "AIData/", by the level's
// number.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/battle/RecordedPlays.h"

namespace game {

// One way to play a whole match.
struct ScoreFileInfo {
    int32_t W = 0, B = 0;                // rifle and bullet
    int32_t S = 0;                       // by which it is found: what it scores, but for newcomers
    std::vector<std::vector<int32_t>> F; // carried along
    std::vector<int32_t> FM;             // for each node a list of turns that may stand for it; -1: none
    REFLECT(ScoreFileInfo, void, W, B, S, F, FM)
};
std::string ToText(const ScoreFileInfo& play);

// What tells apart where the animals of a node run: "3_a;5_b", in whatever order they come.
std::string GetMappingKey(std::vector<AIPathInfo> animals);

// Await these. What is missing or damaged stays out, and only that.
Routine FindPlays(int level, AIPaths paths, std::vector<ScoreFileInfo>& plays); // on these routes, by score
Routine LoadTurns(int level, std::vector<int32_t> lists, std::map<int, BattleRecoderInfo>& turns); // by node

// ---- The same at once, for tools. Names are those below the folder ----
std::string LoadFile(const std::string& name);                        // empty when there is none
std::optional<BattleRecoderInfo> LoadBRInfo(const std::string& name); // "10101/12.json"; none when damaged
std::vector<ScoreFileInfo> LoadScoreMapping(int level, const AIPaths& paths);

} // namespace game
