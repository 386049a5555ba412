// How a match is meant to end, decided before it begins: from how the player did on this level, what he
// shoots with, and chance. It only tells the rival which of his plays to choose; the real shots decide.
#pragma once

#include "game/core/Common.h"

namespace game {

struct HunterPlayerLevelScoreData;
struct HuntingGround;

struct MatchOutcome {
    int score = 0; // that the rival aims for, to stay below or above it
    bool robotWins = false;

    struct Hunter {
        float playerWin = 0; // of the bullets
        int damage = 0;      // of the rifle
    };
    // `record`: none in the first match on a level. `draw`: 1 to 100.
    static MatchOutcome Decide(const HuntingGround& ground, const HunterPlayerLevelScoreData* record,
                               Hunter hunter, int draw);
    static MatchOutcome GetAI(const HuntingGround& ground, int mission); // of the player as he is
};

} // namespace game
