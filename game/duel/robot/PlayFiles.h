// Reads the recorded turns that come with the game, and their indexes, from "AIData/".
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/battle/RecordedPlays.h"

namespace game {

// A play: recorded turns for each round of a match.
struct ScoreFileInfo {
    int32_t W = 0, B = 0; // rifle and bullet
    int32_t S = 0;        // the score by which a play is chosen; plays for newcomers have made-up ones
    std::vector<std::vector<int32_t>> F; // not used
    std::vector<int32_t> FM;             // by node: ID of the list of turns to choose from; -1 = none
    REFLECT(ScoreFileInfo, void, W, B, S, F, FM)
};
std::string ToText(const ScoreFileInfo& play);

// Returns a key for the routes of a node's animals, such as "3_a;5_b". Their order doesn't matter.
std::string GetMappingKey(std::vector<AIPathInfo> animals);

// These routines fill in their last parameter, and leave out missing and damaged files. `FindPlays` finds the
// plays on these routes; the files list them by rising score.
Routine FindPlays(int levelID, AIPaths paths, std::vector<ScoreFileInfo>& plays);
Routine LoadTurns(int levelID, std::vector<int32_t> turnListIDs,
                  std::map<int, BattleRecoderInfo>& turnsByNode);

// ---- Synchronous versions for tools. Names are relative to the folder of the files ----
std::string LoadFile(const std::string& name); // empty if there is no such file
// Returns nullopt if the file is missing or damaged. `name` looks like "10101/12.json".
std::optional<BattleRecoderInfo> LoadBRInfo(const std::string& name);
std::vector<ScoreFileInfo> LoadScoreMapping(int levelID, const AIPaths& paths);

} // namespace game
