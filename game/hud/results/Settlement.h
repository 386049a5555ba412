// What a match costs on the way in and brings on the way out, each as one deal: the file has all of it or
// none.
//
// The stake is taken before the first shot, the score of a loss too, so that quitting is no way around it.
// The settlement gives that score back and then books how the match really ended.
#pragma once

#include <functional>
#include <string>

#include "game/core/Common.h"

namespace game {

struct HuntingGround;

enum class MatchResult : int32_t { Lost = -1, Draw = 0, Won = 1 };

// `Together` for a match: a full disk doesn't end it, and what it refuses is written with the next change.
void BookDeal(const std::function<void()>& work);

// Fee, one bullet, the score of a loss, and the match in the career's count.
void ChargeMatch(const HuntingGround& ground);

// What the player's score on this ground is; the total where the ground has none.
int ScoreOn(const HuntingGround& ground);

// As the settlement's panel shows it. Empty texts: nothing to show.
struct Settlement {
    int playerBefore = 0, playerAfter = 0, robotBefore = 0, robotAfter = 0; // whole scores
    std::string playerScore, playerMoney, robotScore, robotMoney;           // "+16", "-8"
    bool opensGround = false; // what is open has changed, and who must know was told

    static Settlement Settle(const HuntingGround& ground, MatchResult result, int robotScore);
};

} // namespace game
