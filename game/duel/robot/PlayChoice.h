// Which recorded play makes the outcome that was decided before the match.
#pragma once

#include "game/duel/robot/PlayFiles.h"

namespace game {

// The plays from `first` to `last` suit a robot that has to win or lose with about `target` points. They are
// sorted by score, and there is at least one.
struct ScoreWindow {
    int first, last;
};
ScoreWindow FindScoreWindow(const std::vector<ScoreFileInfo>& plays, float target, bool robotWins);

// One of them by chance; the last one only when it is alone.
const ScoreFileInfo& SelectScoreFileInfo(const std::vector<ScoreFileInfo>& plays, float target,
                                         bool robotWins);

} // namespace game
