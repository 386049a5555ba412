// Chooses a play, which is a set of recorded turns, that leads to the outcome planned for the match.
#pragma once

#include "game/duel/robot/PlayFiles.h"

namespace game {

// First and last index of the plays that suit a rival that should win or lose with about `targetScore`
// points. `plays` must be sorted by score, and not empty.
struct ScoreWindow {
    int first, last;
};
ScoreWindow FindScoreWindow(const std::vector<ScoreFileInfo>& plays, float targetScore, bool isRobotToWin);

// Returns a random play from the window that `FindScoreWindow` finds. Never returns the window's last play,
// unless it is the only one.
const ScoreFileInfo& SelectScoreFileInfo(const std::vector<ScoreFileInfo>& plays, float targetScore,
                                         bool isRobotToWin);

} // namespace game
