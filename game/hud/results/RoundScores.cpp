#include "game/hud/results/RoundScores.h"

#include <algorithm>

#include "game/battle/Settlement.h"

namespace game {

RoundScores::RoundScores(const HuntRoundInfo& round)
    : player(ScoreOf(round.Player_AiHitShootInfos)), robot(ScoreOf(round.AI_AiHitShootInfos)) {
    for (const AiHitShootInfo& playerHits : round.Player_AiHitShootInfos) {
        if (!IsAnimal(playerHits)) continue;
        RoundLine& line = lines.emplace_back();
        line.preyID = playerHits.AIID;
        line.player = playerHits.Scores.empty() ? 0 : ScoreOf(playerHits);
        line.playerVerdict = playerHits.Evaluate;
        // Each list is in the order in which that hunter hit the animals.
        const std::vector<AiHitShootInfo>& allRobotHits = round.AI_AiHitShootInfos;
        auto robotHits = std::ranges::find_if(allRobotHits, [&](const auto& candidate) {
            return candidate.AIID == playerHits.AIID && candidate.AiPath == playerHits.AiPath;
        });
        if (robotHits == allRobotHits.end()) continue;
        line.robot = robotHits->Scores.empty() ? 0 : ScoreOf(*robotHits);
        line.robotVerdict = robotHits->Evaluate;
    }
}

} // namespace game
