// The planned result of a match, chosen before it begins from the player's record on the level, their rifle
// and bullets, and chance. It decides which recorded turns the rival plays, but not who wins.
#pragma once

#include "game/core/Common.h"

namespace game {

struct HunterPlayerLevelScoreData;
struct HuntingGround;

struct MatchOutcome {
    int score = 0; // the rival should reach at least this score to win, and at most this score to lose
    bool robotWins = false;

    struct Equipment {
        float playerWin = 0; // bonus of the bullets on the chance to win
        int damage = 0;      // of the rifle
    };
    // `levelRecord` is null in the first match on a level. `randomPercent` is from 1 to 100.
    static MatchOutcome Decide(const HuntingGround& ground, const HunterPlayerLevelScoreData* levelRecord,
                               Equipment equipment, int randomPercent);
    // Plans the current player's next match. Draws the random number itself.
    static MatchOutcome GetAI(const HuntingGround& ground, int missionId);
};

} // namespace game
