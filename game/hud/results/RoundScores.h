// The scores of a round, as the result of the match lists them.
#pragma once

#include "game/battle/HuntRecords.h"

namespace game {

// The points of both hunters for one animal.
struct RoundLine {
    int preyID = 0, player = 0, robot = 0;
    E_ShootEvaluate playerVerdict{}, robotVerdict{};
    bool hasRobot = true; // false in the tutorial
};

struct RoundScores {
    int player = 0, robot = 0;
    // One for each of the player's animals, with the rival's score for the same one.
    std::vector<RoundLine> lines;

    explicit RoundScores(const HuntRoundInfo& round);
    explicit RoundScores(RoundLine line) : player(line.player), robot(line.robot), lines{line} {}
};

} // namespace game
