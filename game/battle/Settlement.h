// Charges the player before a match, and settles the match afterwards. Each is one transaction.
//
// The stake is the entry fee and the points that a lost match costs. It is taken before the first shot, so
// that quitting doesn't avoid it. After the last turn, the settlement returns these points and books the
// result. The result pages only show it, so a player who leaves the game there keeps everything they won.
#pragma once

#include <string>
#include <vector>

#include "game/core/Common.h"

namespace game {

struct AiHitShootInfo;
struct HuntingGround;
struct HuntRoundInfo;

enum class MatchResult : int32_t { Lost = -1, Draw = 0, Won = 1 };

// Takes the stake and one bullet, and counts the match in the player's statistics.
void ChargeMatch(const HuntingGround& ground);
void RefundMatch(); // undoes `ChargeMatch` for a match that couldn't begin
// Tells the player on the main screen what an abandoned match has cost. Does so once per match.
void TellCostOfAbandonedMatch();

// Returns the player's score on this ground, or the total score if the ground has none of its own.
int ScoreOn(const HuntingGround& ground);
int LossOn(const HuntingGround& ground); // by how much a loss changes `ScoreOn`; 0 or less

int ScoreOf(const AiHitShootInfo& animalRecord);
int ScoreOf(const std::vector<AiHitShootInfo>& animalRecords);
bool IsAnimal(const AiHitShootInfo& animalRecord); // false for the entry of the misses

// The total scores of both sides, which decide the match.
struct MatchTotals {
    int player = 0, robot = 0;

    explicit MatchTotals(const std::vector<HuntRoundInfo>& rounds);
    MatchResult Result() const;
};

// The result of a match as its last page shows it. Empty texts are left out.
struct Settlement {
    MatchResult result{};
    int playerBefore = 0, playerAfter = 0, robotBefore = 0, robotAfter = 0; // total scores
    int groundScoreBefore = 0;                                    // the player's score on this ground
    int openedGroundID = 0;                                       // the ground that this win opened, or 0
    std::string playerScore, playerMoney, robotScore, robotMoney; // "+16", "-8"

    // The part of `SettleMatch` that changes gold, scores and the number of wins, and opens a new ground.
    static Settlement Settle(const HuntingGround& ground, MatchResult result, int robotScore);
};

// Books everything that the current match changes for the player: record, tasks, chest, gold and scores.
void SettleMatch(const std::vector<HuntRoundInfo>& rounds);
const Settlement& LastSettlement(); // of the match that ended last

} // namespace game
