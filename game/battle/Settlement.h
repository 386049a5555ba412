// What a match costs on the way in and brings on the way out, each as one deal: the file has all of it or
// none.
//
// The stake is taken before the first shot, the score of a loss too, so that quitting is no way around it.
// When the last turn is over, the settlement gives that score back and books how the match ended. The
// result's pages show what it says, and change nothing: whoever leaves the game there has all he won.
#pragma once

#include <string>
#include <vector>

#include "game/core/Common.h"

namespace game {

struct AiHitShootInfo;
struct HuntingGround;
struct HuntRoundInfo;

enum class MatchResult : int32_t { Lost = -1, Draw = 0, Won = 1 };

// Fee, one bullet, the score of a loss, and the match in the career's count.
void ChargeMatch(const HuntingGround& ground);
void RefundMatch(); // all of that, for a match that couldn't begin
// On the main screen, once, when the game or the player left a match before its end.
void TellWhatAMatchCost();

// What the player's score on this ground is; the total where the ground has none.
int ScoreOn(const HuntingGround& ground);
int LossOn(const HuntingGround& ground); // what a lost match there takes of it: 0 or less

int ScoreOf(const AiHitShootInfo& info);
int ScoreOf(const std::vector<AiHitShootInfo>& turn);
bool IsAnimal(const AiHitShootInfo& info); // else: the shots that hit none

// Who won a match: what each hunter made of all his animals.
struct MatchTotals {
    int player = 0, robot = 0;

    explicit MatchTotals(const std::vector<HuntRoundInfo>& rounds);
    MatchResult Result() const;
};

// As the result's last page shows it. Empty texts: nothing to show.
struct Settlement {
    MatchResult result{};
    int playerBefore = 0, playerAfter = 0, robotBefore = 0, robotAfter = 0; // whole scores
    int groundBefore = 0;                                                   // the player's score there
    int opened = 0;                                                         // a ground that this win opened
    std::string playerScore, playerMoney, robotScore, robotMoney;           // "+16", "-8"

    // Gold and scores alone.
    static Settlement Settle(const HuntingGround& ground, MatchResult result, int robotScore);
};

// All that the match of `Hunt()` changes for the player: record, tasks, chest, gold and scores.
void SettleMatch(const std::vector<HuntRoundInfo>& rounds);
const Settlement& LastSettlement(); // of the match that ended last

} // namespace game
