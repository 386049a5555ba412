#include "game/hud/results/RoundScores.h"

#include <algorithm>

#include "game/battle/Settlement.h"

namespace game {

RoundScores::RoundScores(const HuntRoundInfo& round)
    : player(ScoreOf(round.Player_AiHitShootInfos)), robot(ScoreOf(round.AI_AiHitShootInfos)) {
    for (const AiHitShootInfo& own : round.Player_AiHitShootInfos) {
        if (!IsAnimal(own)) continue;
        RoundLine& line = lines.emplace_back();
        line.preyID = own.AIID;
        line.player = own.Scores.empty() ? 0 : ScoreOf(own);
        line.playerEvaluate = own.Evaluate;
        // Each list is in the order in which that hunter hit the animals.
        const std::vector<AiHitShootInfo>& others = round.AI_AiHitShootInfos;
        auto other = std::ranges::find_if(
            others, [&](const auto& info) { return info.AIID == own.AIID && info.AiPath == own.AiPath; });
        if (other == others.end()) continue;
        line.robot = other->Scores.empty() ? 0 : ScoreOf(*other);
        line.robotEvaluate = other->Evaluate;
    }
}

} // namespace game
