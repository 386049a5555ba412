// The rounds of a match as its result lists them.
#pragma once

#include "game/battle/HuntRecords.h"

namespace game {

// What an animal brought to each hunter.
struct RoundLine {
    int preyID = 0, player = 0, robot = 0;
    E_ShootEvaluate playerEvaluate{}, robotEvaluate{};
    bool hasRobot = true; // not in the tutorial
};

struct RoundScores {
    int player = 0, robot = 0;
    std::vector<RoundLine> lines; // the player's animals; the rival's score is of the same one

    explicit RoundScores(const HuntRoundInfo& round);
    explicit RoundScores(RoundLine only) : player(only.player), robot(only.robot), lines{only} {}
};

} // namespace game
