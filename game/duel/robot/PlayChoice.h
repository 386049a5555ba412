// Chooses a recorded play that leads to the outcome decided before the match.
#pragma once

#include "game/duel/robot/PlayFiles.h"

namespace game {

// First and last index of the plays that suit a robot that should win or lose with about `target` points.
// `plays` must be sorted by score, and not empty.
struct ScoreWindow {
    int first, last;
};
ScoreWindow FindScoreWindow(const std::vector<ScoreFileInfo>& plays, float target, bool robotWins);

// Returns a random play of that window. Takes the last one only if there is no other.
const ScoreFileInfo& SelectScoreFileInfo(const std::vector<ScoreFileInfo>& plays, float target,
                                         bool robotWins);

} // namespace game
